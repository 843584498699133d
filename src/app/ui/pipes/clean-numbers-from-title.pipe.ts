/*
 * Lets templates call `cleanNumbersFromTitle`, run again only when an argument changes.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { cleanNumbersFromTitle } from '../texts';

@Pipe({ name: 'cleanNumbersFromTitle' })
export class CleanNumbersFromTitlePipe implements PipeTransform {
  readonly transform = cleanNumbersFromTitle;
}
