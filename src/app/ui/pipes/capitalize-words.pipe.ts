/*
 * Offers `capitalizeWords` to templates and keeps its parameters and result type.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { capitalizeWords } from '../texts';

@Pipe({ name: 'capitalizeWords' })
export class CapitalizeWordsPipe implements PipeTransform {
  readonly transform = capitalizeWords;
}
