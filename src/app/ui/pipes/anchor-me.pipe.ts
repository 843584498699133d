/*
 * Offers `anchorMe` to templates, with the function itself as `transform`.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { anchorMe } from '../links';

@Pipe({ name: 'anchorMe' })
export class AnchorMePipe implements PipeTransform {
  readonly transform = anchorMe;
}
