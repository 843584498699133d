import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml, type SafeResourceUrl } from '@angular/platform-browser';
import { SETTINGS } from '../../core/settings';
import { sanitiseHtml } from '../sanitise';

/**
 * Allows a value in a binding that would refuse it: "html" is sanitised, "resourceUrl" is checked.
 */
@Pipe({ name: 'safe' })
export class SafePipe implements PipeTransform {
  private readonly trust = inject(DomSanitizer);
  private readonly framedHosts = inject(SETTINGS).framedHosts;

  transform(value: string | null | undefined, kind: 'html'): SafeHtml;
  transform(value: string | null | undefined, kind: 'resourceUrl'): SafeResourceUrl | null;
  transform(value: string | null | undefined, kind: string): SafeHtml | SafeResourceUrl | null {
    if (kind === 'html') return this.trust.bypassSecurityTrustHtml(sanitiseHtml(value ?? ''));
    if (kind !== 'resourceUrl') throw new Error(`Invalid safe type specified: ${kind}`);
    return value && isFramed(value, this.framedHosts)
      ? this.trust.bypassSecurityTrustResourceUrl(value)
      : null;
  }
}

/** Whether an address may be shown in a frame: only https pages on exactly these hosts. */
export function isFramed(address: string, hosts: readonly string[]): boolean {
  if (!URL.canParse(address)) return false;
  const { protocol, host } = new URL(address);
  return protocol === 'https:' && hosts.includes(host);
}
