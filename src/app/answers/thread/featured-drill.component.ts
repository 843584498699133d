/*
 * Shows one attached record, a drill or a user-made sketch, as a player above a text block that
 * opens and closes. The one input feeds a chain of computed signals that sort the record into
 * `sketch` or `drill` and derive its title and texts. `expanded` is the state kept here: a click
 * listener on the host flips it, and the template swaps the summary for the full texts. The
 * buttons below keep their clicks from that listener, then call the clipboard service or tell the
 * parent through `browseMedia`.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { truncate } from '../../core/general-utils.service';
import type { IDrill } from '../../core/records/drill';
import type { DescribedSketch } from '../../item/description/described-item';
import { drillCoachingPoints, drillDescription, describedTitle } from '../../item/drill-fields';
import { ItemActionsService } from '../../item/interaction/item-actions.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { htmlToText } from '../../ui/texts';
import { DisplayPracticeComponent } from '../../viewer/player/display-practice.component';
import type { AttachedRecord } from './attached-content.service';

/**
 * Limit passed to `truncate`. It is applied after the HTML has become text, so tags don't use it
 * up.
 */
const SUMMARY_LENGTH = 100;

/**
 * A drill or a user-made item below a message, with its player and a description that can be
 * expanded.
 */
@Component({
  selector: 'app-featured-drill',
  imports: [CleanTextPipe, DisplayPracticeComponent, IconComponent],
  template: `
    <app-display-practice [drill]="drill()" [customPractice]="sketch()" />
    <div class="about">
      <button
        type="button"
        class="more"
        [disabled]="!description()"
        [attr.aria-expanded]="description() ? expanded() : null"
      >
        <strong>{{ title() }}</strong>
        @if (description()) {
          <app-icon [name]="expanded() ? 'far-chevron-up' : 'far-chevron-down'" />
        }
      </button>
      @if (expanded()) {
        <div class="text" dir="auto" [innerHTML]="description() | cleanText"></div>
        @if (coachingPoints(); as points) {
          <p class="points">COACHING POINTS</p>
          <div class="text" dir="auto" [innerHTML]="points | cleanText"></div>
        }
      } @else if (summary()) {
        <p class="few-lines summary">{{ summary() }}</p>
      }
      @if (expanded() || !description()) {
        <div class="buttons">
          <button type="button" aria-label="Add to the clipboard" (click)="addToClipboard($event)">
            <app-icon name="fas-clipboard" />
          </button>
          <button type="button" aria-label="Open" (click)="open($event)">
            <app-icon name="fas-external-link-alt" />
          </button>
        </div>
      }
    </div>
  `,
  host: { '(click)': 'toggle($event)' },
  styleUrl: './featured-drill.component.scss',
})
export class FeaturedDrillComponent {
  private readonly actions = inject(ItemActionsService);

  readonly drillData = input.required<AttachedRecord>();
  /**
   * Carries no value: the parent binds it per record and so knows which one was meant.
   */
  readonly browseMedia = output<void>();

  protected readonly expanded = signal(false);
  /**
   * A truthy `customPracticeId` alone decides the kind. The cast isn't checked at run time.
   */
  protected readonly sketch = computed(() =>
    this.drillData().customPracticeId ? (this.drillData() as DescribedSketch) : undefined,
  );
  /**
   * The complement of `sketch`: exactly one of the two is defined, which is why `addToClipboard`
   * may use `!`.
   */
  protected readonly drill = computed(() =>
    this.sketch() ? undefined : (this.drillData() as IDrill),
  );
  protected readonly title = computed(() => describedTitle(this.drillData()));
  protected readonly description = computed(() => drillDescription(this.drillData()));
  protected readonly coachingPoints = computed(() => drillCoachingPoints(this.drillData()));
  /**
   * Missing parts are filtered out before joining, so no stray space is left. The space put
   * between adjacent paragraphs keeps their words apart: "<p>Stay low</p><p>Pass</p>" should read
   * "Stay low Pass", not "Stay lowPass".
   */
  protected readonly summary = computed(() => {
    const text = [this.description(), this.coachingPoints()].filter(Boolean).join(' ');
    return truncate(htmlToText(text.replaceAll('</p><p>', '</p> <p>')), SUMMARY_LENGTH);
  });

  /**
   * A tap anywhere below the player expands the description, except on links or while selecting
   * text.
   */
  protected toggle(event: Event): void {
    const target = event.target as Element;
    if (!target.closest('.about') || target.closest('a')) return;
    // Dragging over text also ends in a click. A plain click leaves a caret or no selection, so it
    // passes.
    if (getSelection()?.type === 'Range') return;
    // Stopped only after the early returns, so that a click on a link still reaches listeners
    // further up.
    event.stopPropagation();
    this.expanded.update((isExpanded) => !isExpanded);
  }

  protected addToClipboard(event: Event): void {
    // The button lies inside `.about`, so a click that bubbled to the host would also collapse the
    // text.
    event.stopPropagation();
    const sketch = this.sketch();
    void this.actions.addToClipboard(sketch ? { sketch } : { drill: this.drill()! });
  }

  protected open(event: Event): void {
    event.stopPropagation();
    this.browseMedia.emit();
  }
}
