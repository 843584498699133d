import { inject, Pipe, type PipeTransform } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import { cleanText } from '../texts';

/** The server's markup, tidied; bind it to `innerHTML`, or pass it on through `safe`. */
@Pipe({ name: 'cleanText' })
export class CleanTextPipe implements PipeTransform {
  private readonly ownMailDomain = inject(SETTINGS).ownMailDomain;

  /** Callers may name the author, who changes nothing. */
  transform(text: string | null | undefined, _author?: unknown): string {
    return cleanText(text, this.ownMailDomain);
  }
}
