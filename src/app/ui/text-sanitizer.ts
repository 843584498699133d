import { inject, type Sanitizer, SecurityContext, Service } from '@angular/core';
import { DomSanitizer, type SafeValue } from '@angular/platform-browser';
import { sanitiseHtml } from './sanitise';

/** Sanitises everything that a template binds to `innerHTML`. */
@Service()
export class TextSanitizer implements Sanitizer {
  private readonly others = inject(DomSanitizer);

  sanitize(context: SecurityContext, value: SafeValue | string | null): string | null {
    return context === SecurityContext.HTML && typeof value === 'string'
      ? sanitiseHtml(value)
      : this.others.sanitize(context, value);
  }
}
