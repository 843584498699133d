import { Pipe, type PipeTransform } from '@angular/core';
import { keepLoneSigns } from '../texts';

/** Keeps a typed "A<B" from being read as markup: `text | loneSigns | safe: 'html'`. */
@Pipe({ name: 'loneSigns' })
export class LoneSignsPipe implements PipeTransform {
  transform(text: string | null | undefined): string {
    return keepLoneSigns(text ?? '');
  }
}
