import { Component, input } from '@angular/core';
import { injectClose } from '../../../ui/modal/own-overlay';
import { ColourSwatchComponent } from './colour-swatch.component';

/** Closes with the chosen colour, or with null for "no colour". */
@Component({
  selector: 'lib-pick-colour',
  imports: [ColourSwatchComponent],
  template: `
    <div>
      @for (colour of colours(); track colour) {
        <lib-colour-swatch
          [colour]="colour"
          [marked]="colour === current()"
          (click)="answer(colour)"
        />
      }
      <lib-colour-swatch [marked]="current() === null" (click)="answer(null)" />
    </div>
  `,
  styles: `
    div {
      display: flex;
      flex-wrap: wrap;
      height: 95px;
      padding: 0 3px;
      overflow-y: auto;
    }
  `,
})
export class PickColourComponent {
  protected readonly answer = injectClose<string | null>();
  readonly colours = input.required<readonly string[]>();
  /** The colour to mark as chosen; null marks "no colour", undefined marks nothing. */
  readonly current = input<string | null>();
}
