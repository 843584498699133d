/*
 * Offers the shared `truncate` function to templates, including its further arguments.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { truncate } from '../../core/general-utils.service';

@Pipe({ name: 'truncate' })
export class TruncatePipe implements PipeTransform {
  readonly transform = truncate;
}
