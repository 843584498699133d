import { DefaultUrlSerializer, type UrlTree } from '@angular/router';

/**
 * Reads addresses that the router can't, such as those with a broken percent escape, and those that
 * the content viewer leaves behind: below "/kv/" wherever the app is served.
 */
export class TolerantUrlSerializer extends DefaultUrlSerializer {
  override parse(address: string): UrlTree {
    try {
      return super.parse(address.replace(/^\/?kv\/(?=app\/)/, '/'));
    } catch {
      const session = address.indexOf(';jsessionid');
      return session < 0 ? super.parse('/invalid') : this.parse(address.slice(0, session));
    }
  }
}
