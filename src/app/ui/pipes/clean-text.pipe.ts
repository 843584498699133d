import { inject, Pipe, type PipeTransform } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import { cleanText } from '../texts';

/** Tidies the server's markup. Bind the result to `innerHTML`, directly or through `safe`. */
@Pipe({ name: 'cleanText' })
export class CleanTextPipe implements PipeTransform {
  private readonly ownMailDomain = inject(SETTINGS).ownMailDomain;

  /** The author may be passed, too, but changes nothing. */
  transform(text: string | null | undefined, _author?: unknown): string {
    return cleanText(text, this.ownMailDomain);
  }
}
