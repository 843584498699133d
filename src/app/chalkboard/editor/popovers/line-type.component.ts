import { Component, inject, input } from '@angular/core';
import type { ChalkTool } from '../../catalogue/chalk-tool';
import { ChalkPopoversService } from './popovers.service';
import { LatePictureDirective } from '../late-picture.directive';

@Component({
  selector: 'app-line-type',
  imports: [LatePictureDirective],
  template: `
    @for (line of lineOptions(); track line.id) {
      <button type="button" (click)="popovers.answer(line)">
        <img width="30" [libLatePicture]="'./' + line.icon" [alt]="line.title" />
      </button>
    }
  `,
  styleUrl: './picture-column.scss',
})
export class LineTypeComponent {
  protected readonly popovers = inject(ChalkPopoversService);
  readonly lineOptions = input.required<readonly ChalkTool[]>();
}
