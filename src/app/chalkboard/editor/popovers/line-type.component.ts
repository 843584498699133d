/*
 * Shows one picture button per line tool it is given and closes with the pressed tool itself, not
 * just its id.
 */
import { Component, input } from '@angular/core';
import { injectClose } from '../../../ui/modal/own-overlay';
import type { ChalkTool } from '../../catalogue/chalk-tool';
import { LatePictureDirective } from '../late-picture.directive';

@Component({
  selector: 'app-line-type',
  imports: [LatePictureDirective],
  template: `
    @for (line of lineOptions(); track line.id) {
      <button type="button" (click)="answer(line)">
        <img width="30" [libLatePicture]="'./' + line.icon" [alt]="line.title" />
      </button>
    }
  `,
  styleUrl: './picture-column.scss',
})
export class LineTypeComponent {
  protected readonly answer = injectClose<ChalkTool>();
  /**
   * The ids must be unique, because the template tracks its buttons by them.
   */
  readonly lineOptions = input.required<readonly ChalkTool[]>();
}
