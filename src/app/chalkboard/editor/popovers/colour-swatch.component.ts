/*
 * Draws one button for a single colour or for the lack of one. The parent supplies both the colour
 * and whether it is marked, and the accessible name is derived from the colour. No output is
 * declared here: a parent listens for the native click, which bubbles from the inner button to the
 * host element, as the colour picker does.
 */
import { Component, computed, input } from '@angular/core';
import { IconComponent } from '../../../ui/icon/icon.component';
import { colourName } from '../../catalogue/colours';

/** A round colour button; without a colour it shows the crossed-out circle for "no colour". */
@Component({
  selector: 'lib-colour-swatch',
  imports: [IconComponent],
  template: `
    <button type="button" [attr.aria-label]="name()" [attr.aria-pressed]="marked()">
      @if (colour(); as colour) {
        <span [style.background]="colour"></span>
      } @else {
        <app-icon name="fal-ban" />
      }
    </button>
  `,
  styles: `
    button {
      display: grid;
      width: var(--swatch-target, 32px);
      height: var(--swatch-target, 32px);
      place-items: center;
      padding: 0;
      border-radius: 50%;
      color: inherit;
    }

    span,
    app-icon {
      width: 24px;
      height: 24px;
      border-radius: 50%;
      font-size: 24px;
    }

    span {
      forced-color-adjust: none;
      box-shadow: inset 0 0 0 1px rgb(0 0 0 / 20%);
    }

    [aria-pressed='true'] > * {
      outline: 2px solid var(--focus);
      outline-offset: 2px;
      box-shadow: 0 0 8px 3px var(--brand);
    }
  `,
})
export class ColourSwatchComponent {
  readonly colour = input<string | null>(null);
  readonly marked = input(false);
  protected readonly name = computed(() => {
    const colour = this.colour();
    return colour ? colourName(colour) : 'No colour';
  });
}
