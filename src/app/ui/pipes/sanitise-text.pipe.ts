/*
 * Offers `sanitiseText` to templates, with its signature unchanged.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { sanitiseText } from '../texts';

@Pipe({ name: 'sanitiseText' })
export class SanitiseTextPipe implements PipeTransform {
  readonly transform = sanitiseText;
}
