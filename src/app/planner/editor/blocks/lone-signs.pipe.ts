import { Pipe, type PipeTransform } from '@angular/core';

/** A "<" that begins no complete tag. */
const LONE = /<(?!(?:\/?[a-z][a-z0-9]*(?:\s[^<>]*)?\/?|!--.*?--)>)/gis;

/** Keeps a typed "A<B" from being read as markup, in texts that may hold both. */
@Pipe({ name: 'loneSigns' })
export class LoneSignsPipe implements PipeTransform {
  transform(text: string): string {
    return text.replace(LONE, '&lt;');
  }
}
