import { DefaultUrlSerializer, type UrlTree } from '@angular/router';

/** Reads addresses that the router can't, such as those with a broken percent escape. */
export class TolerantUrlSerializer extends DefaultUrlSerializer {
  override parse(address: string): UrlTree {
    try {
      return super.parse(address);
    } catch {
      const session = address.indexOf(';jsessionid');
      return session < 0 ? super.parse('/invalid') : this.parse(address.slice(0, session));
    }
  }
}
