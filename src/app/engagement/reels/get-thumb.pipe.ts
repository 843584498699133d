/*
 * Lets templates turn a poster's path into another size, "d" by default.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { thumbOf } from './reel-item';

@Pipe({ name: 'getThumb' })
export class GetThumbPipe implements PipeTransform {
  readonly transform = thumbOf;
}
