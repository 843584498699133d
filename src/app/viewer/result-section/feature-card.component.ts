/*
 * Renders one button whose picture, texts and target all follow from `tab`. The tab picks an entry
 * of `FEATURES`, and a click passes the same tab to the `FabService`. The entry's `name` is only
 * the middle of the translation keys for title and button, whereas its `text` is a complete key.
 * The answers tab has no title.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport } from '../../account/signed-in';
import { FabService } from '../../ui/fab.service';
import { FEATURES, type FeatureTab } from './result-section';

/** The last card of a row, which opens the section with more items of that kind. */
@Component({
  selector: 'app-feature-card',
  imports: [TranslatePipe],
  template: `
    <button type="button" (click)="fab.openTab(tab())">
      <img [src]="'./assets/gfx/newsfeed-features/' + feature().picture + '-icon.svg'" alt="" />
      @if (tab() !== 'answers') {
        <strong>{{ 'newsfeed.features.' + feature().name + 'Title' | translate }}</strong>
      }
      <span class="text">
        {{ feature().text | translate: { drillBoast: sport().drillsBoast ?? '' } }}
      </span>
      <span class="go">{{ 'newsfeed.features.' + feature().name + 'Button' | translate }}</span>
    </button>
  `,
  styles: `
    :host {
      display: grid;
    }

    button {
      display: flex;
      flex-direction: column;
      align-items: flex-start;
      padding: var(--space-4);
      border: 1px solid var(--line);
      border-radius: var(--corner);
      background: var(--card);
      color: var(--ink);
      gap: var(--space-1);
      text-align: start;

      &:active {
        background: var(--brand-soft);
      }
    }

    img {
      width: 48px;
      height: 48px;
    }

    .text {
      flex: 1;
      color: var(--ink-quiet);
      font-size: var(--text-s);
    }

    .go {
      color: var(--brand-text);
      font-size: var(--text-s);
      font-weight: 700;
    }
  `,
})
export class FeatureCardComponent {
  protected readonly fab = inject(FabService);
  readonly tab = input.required<FeatureTab>();
  /**
   * Supplies the sport's `drillsBoast` to the text; without one, an empty string fills the
   * placeholder.
   */
  protected readonly sport = injectSport();
  /**
   * Computed lazily, because a required input can't be read yet while the fields are being
   * initialised.
   */
  protected readonly feature = computed(() => FEATURES[this.tab()]);
}
