/*
 * Flattens a session's practices into the list of items that the swiper pages through, under a
 * header with the session's title and a close button. The list is computed from the clipboard
 * input, so a new session object gives a new list, while the start index and the extra properties
 * go to the swiper unchanged. Nothing here writes to the session.
 */
import { Component, computed, input } from '@angular/core';
import { withoutDeleted } from '../../plan/plan-edits';
import type { IClipboardSession } from '../../plan/session-plan';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import type { ContentItem, MoreProps } from '../../viewer/content-item';
import { VirtualContentSwiperComponent } from '../../viewer/virtual-content-swiper.component';

/** Shows the clipboard's drills and sketches one at a time. */
@Component({
  selector: 'app-enlarge-clipboard-modal',
  imports: [IconComponent, VirtualContentSwiperComponent],
  template: `
    <header>
      <img src="assets/gfx/icon-clipboardW.svg" alt="" />
      <h1>{{ clipboard().title }}</h1>
      <button type="button" class="bare-button" aria-label="Close" (click)="close()">
        <app-icon name="far-times" />
      </button>
    </header>
    <app-virtual-content-swiper
      [content]="content()"
      [initialIndex]="initialSlide()"
      [moreProps]="moreProps"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 100%;
    }

    header {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      padding: env(safe-area-inset-top) var(--space-1) 0 var(--space-4);
      background: var(--bar);
      color: var(--ink-inverse);
    }

    h1 {
      flex: 1;
      overflow: hidden;
      font-size: var(--text-m);
      text-overflow: ellipsis;
      white-space: nowrap;
    }

    app-virtual-content-swiper {
      position: relative;
      flex: 1;
      min-height: 0;
    }
  `,
})
export class EnlargeClipboardModalComponent {
  protected readonly close = injectClose();
  readonly clipboard = input.required<IClipboardSession>();
  /**
   * Counts in the list that the swiper gets, not in sessionPractices: deleted and empty entries
   * are already left out there, so later entries move up.
   */
  readonly initialSlide = input(0);
  protected readonly moreProps: MoreProps = { fromClipboard: true };

  /**
   * Keeps the order of the session. For example, a drill, an entry with neither kind of content
   * and a custom practice give two items, with the custom practice at index 1.
   */
  protected readonly content = computed(() =>
    withoutDeleted(this.clipboard().sessionPractices).flatMap(
      ({ practiceVariant, customPractice }): ContentItem[] => {
        // The drill wins if an entry has both, so an entry never fills two slides.
        if (practiceVariant) return [{ contentType: 'DRILL', content: practiceVariant }];
        // An empty array makes flatMap drop the entry, so the swiper gets no item without content.
        return customPractice ? [{ contentType: 'COMMUNITY_DRILL', content: customPractice }] : [];
      },
    ),
  );
}
