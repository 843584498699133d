/*
 * Lets templates call `sketchTitle` as a pure pipe.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { sketchTitle } from '../texts';

@Pipe({ name: 'sketchTitle' })
export class SketchTitlePipe implements PipeTransform {
  readonly transform = sketchTitle;
}
