import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { truncate } from '../../core/general-utils.service';
import { sanitiseText, htmlToText } from '../../ui/texts';

/** A simple card with a picture (its content), a title and the word "View". */
@Component({
  selector: 'app-view-card',
  imports: [TranslatePipe],
  template: `
    <span class="picture"><ng-content /></span>
    <strong>{{ shownTitle() }}</strong>
    <span class="view">{{ 'view' | translate }}</span>
  `,
  styles: `
    :host {
      display: flex;
      height: 100%;
      flex-direction: column;
      align-items: stretch;
      overflow: hidden;
      border: 1px solid var(--line);
      border-radius: var(--corner);
      background: var(--card);
      color: var(--ink);
      gap: var(--space-1);
    }

    .picture {
      display: block;
      aspect-ratio: 3 / 2;
      flex: none;
      background: var(--shape-light);
    }

    .picture ::ng-deep > * {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }

    strong {
      flex: 1;
      padding: 0 var(--space-3);
      font-size: 0.9375rem;
      overflow-wrap: anywhere;
    }

    .view {
      padding: 0 var(--space-3) var(--space-3);
      color: var(--brand-text);
      font-size: var(--text-xs);
      font-weight: 700;
    }
  `,
})
export class ViewCardComponent {
  /**
   * May hold markup, which is converted to text before it is shortened. Otherwise the cut could
   * split an entity such as "&amp;".
   */
  readonly title = input<string>();
  protected readonly shownTitle = computed(() =>
    truncate(htmlToText(sanitiseText(this.title() ?? ''))),
  );
}
