import { DefaultUrlSerializer, type UrlTree } from '@angular/router';

/**
 * Parses addresses on which the router would fail, such as those with invalid percent encoding.
 * Also removes "/kv/" in front of an address: the content viewer always adds it, and mailed links
 * have it, although the page itself may have been loaded from "/".
 */
export class TolerantUrlSerializer extends DefaultUrlSerializer {
  override parse(address: string): UrlTree {
    try {
      return super.parse(address.replace(/^\/?kv(?=[/?#]|$)\/?/, '/'));
    } catch {
      const session = address.indexOf(';jsessionid');
      return session < 0 ? super.parse('/invalid') : this.parse(address.slice(0, session));
    }
  }
}
