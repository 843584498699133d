/*
 * Lets templates call `categoryTitle` directly, without a component method.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { categoryTitle } from '../texts';

@Pipe({ name: 'categoryTitle' })
export class CategoryTitlePipe implements PipeTransform {
  readonly transform = categoryTitle;
}
