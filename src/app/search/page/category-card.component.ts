/*
 * Draws one category as a picture beside its title and, if there is one, a short description. The
 * category comes from the parent, while the address of the picture is built from the injected
 * settings. Both texts run through their pipes from left to right and are bound as HTML, so what
 * the last pipe returns is parsed as markup.
 */
import { Component, inject, input } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import type { SportCategory } from '../../drills/drill';
import { CapitalizeWordsPipe } from '../../ui/pipes/capitalize-words.pipe';
import { CleanNumbersFromTitlePipe } from '../../ui/pipes/clean-numbers-from-title.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { SanitiseTextPipe } from '../../ui/pipes/sanitise-text.pipe';
import { TruncatePipe } from '../../ui/pipes/truncate.pipe';

/** Card of a drill category in the search results. */
@Component({
  selector: 'app-category-card',
  imports: [
    CapitalizeWordsPipe,
    CleanNumbersFromTitlePipe,
    CleanTextPipe,
    SanitiseTextPipe,
    TruncatePipe,
  ],
  template: `
    <img [src]="icon" alt="" />
    <span class="words">
      <strong
        class="one-line"
        [innerHTML]="category().catTitle | cleanNumbersFromTitle | capitalizeWords | cleanText"
      ></strong>
      @if (category().description; as text) {
        <span class="text" [innerHTML]="text | sanitiseText | truncate: 45 : true"></span>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      height: 100%;
      min-height: 72px;
      align-items: center;
      padding: var(--space-3);
      border: 1px solid var(--line);
      border-radius: var(--corner);
      background: var(--card);
      color: var(--ink);
      gap: var(--space-3);
    }

    img {
      width: 40px;
      height: 40px;
      flex: none;
    }

    .words {
      display: flex;
      min-width: 0;
      flex-direction: column;
      text-align: start;
    }

    .text {
      color: var(--ink-quiet);
      font-size: var(--text-s);
    }
  `,
})
export class CategoryCardComponent {
  /**
   * An empty or missing description leaves out the second line, and the card keeps its minimum
   * height.
   */
  readonly category = input.required<SportCategory>();
  /**
   * Built once per card and the same for every category. The call to inject works here because
   * field initialisers run while Angular creates the component.
   */
  protected readonly icon = `${inject(SETTINGS).productionServer}/drills/i/v5/assets/gfx/drill-category.png`;
}
