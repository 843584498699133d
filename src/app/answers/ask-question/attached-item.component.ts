/*
 * Shows one attached item as a small card with a thumbnail, a title, a text and a button to remove
 * it. The kind of the item isn't stored anywhere but derived from which id it carries, and the
 * three computed values for the kinds feed both the thumbnail and the texts. The card doesn't
 * remove anything itself: it emits an event, and its parent has to clear the item.
 */
import { Component, computed, input, output } from '@angular/core';
import { escapeHtml } from '../../core/compare';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { drillDescription, drillTitle } from '../../item/drill-fields';
import type { SessionEntityBean } from '../../plan/session-plan';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import type { Attachment } from '../drafts';

/** The drill, user-made item or plan that is attached to a question or an answer. */
@Component({
  selector: 'app-attached-item',
  imports: [DrillThumbComponent, IconComponent, SessionThumbComponent, SketchThumbComponent],
  template: `
    @if (sketch(); as sketch) {
      <app-sketch-thumb [customPractice]="sketch" size="c" />
    } @else if (drill(); as drill) {
      <app-drill-thumb [drill]="drill" size="100" />
    } @else if (plan(); as plan) {
      <app-session-thumb [session]="plan" size="d" />
    }
    <div>
      <strong [innerHTML]="title()"></strong>
      <div class="few-lines text" [innerHTML]="text()"></div>
    </div>
    <button
      type="button"
      class="bare-button"
      aria-label="Remove the attachment"
      (click)="removed.emit()"
    >
      <app-icon name="far-times" />
    </button>
  `,
  styles: `
    :host {
      display: grid;
      align-items: center;
      padding: var(--space-2);
      border: 1px solid var(--line);
      border-radius: var(--corner);
      background: var(--card);
      gap: var(--space-3);
      grid-template-columns: 80px minmax(0, 1fr) auto;
      overflow-wrap: anywhere;
    }

    .text {
      color: var(--ink-quiet);
      font-size: var(--text-s);
    }
  `,
})
export class AttachedItemComponent {
  readonly item = input.required<Attachment>();
  readonly removed = output<void>();

  /**
   * The cast rests on the id alone. A missing id or an id of 0 means that the item is of another
   * kind.
   */
  protected readonly sketch = computed(() => {
    const item = this.item();
    return item.customPracticeId ? (item as CustomPracticeBean) : undefined;
  });
  protected readonly drill = computed(() => {
    const item = this.item();
    return item.practiceVariantId ? (item as IDrill) : undefined;
  });
  protected readonly plan = computed(() => {
    const item = this.item();
    return item.sessionEntityId ? (item as SessionEntityBean) : undefined;
  });
  /**
   * The template binds this as HTML. The title of a user-made item is therefore escaped, so that
   * "Press & run" appears as typed, and a missing one becomes an empty text.
   */
  protected readonly title = computed(() => {
    const [drill, sketch] = [this.drill(), this.sketch()];
    if (drill) return drillTitle(drill);
    return sketch ? escapeHtml(sketch.title ?? '') : this.plan()?.title;
  });
  /**
   * An empty description stays empty, because only null or undefined passes on to the plan. An
   * item of none of the three kinds gives undefined.
   */
  protected readonly text = computed(() => {
    const drill = this.drill();
    return drill
      ? drillDescription(drill)
      : (this.sketch()?.description ?? this.plan()?.shortStory);
  });
}
