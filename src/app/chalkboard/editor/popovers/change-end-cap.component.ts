/*
 * Shows the end caps on offer as picture buttons; a click hands the choice of that cap to the
 * function from `injectClose`.
 */
import { Component, computed, input } from '@angular/core';
import { injectClose } from '../../../ui/modal/own-overlay';
import { endCapPictures } from '../end-cap-pictures';
import { LatePictureDirective } from '../late-picture.directive';

@Component({
  selector: 'lib-change-end-cap',
  imports: [LatePictureDirective],
  template: `
    @for (cap of offered(); track cap.choice) {
      <button type="button" (click)="answer(cap.choice)">
        <img width="24" [libLatePicture]="cap.picture" [alt]="cap.title" />
      </button>
    }
  `,
  styleUrl: './picture-column.scss',
})
export class ChangeEndCapComponent {
  protected readonly answer = injectClose<unknown>();
  readonly sport = input('');
  /**
   * The comparison is exact and case-sensitive: for any other sport name the 'screen' cap is left
   * out, while the rest stay.
   */
  protected readonly offered = computed(() =>
    endCapPictures.filter(({ choice }) => choice !== 'screen' || this.sport() === 'Basketball'),
  );
}
