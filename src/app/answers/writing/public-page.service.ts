import { inject, Service } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import type { AnswerThread } from '../answer-thread';

/** Updates the forum's pages on the public web site, which search engines read. */
@Service()
export class PublicPageService {
  private readonly site = inject(SETTINGS).productionServer;

  /** Asks the server to render the thread's page again. Needs no session. */
  render({ pageName = '' }: AnswerThread): void {
    const query = new URLSearchParams({ page: `${this.site}/kv-ssr${pageName}`, dest: pageName });
    const address = `${this.site}/drills/Render/KvSsrPage.do?${query}`;
    // With `no-cors`, the browser would send no `Origin`, and the server would refuse the request.
    fetch(address, { credentials: 'omit' }).catch(() => undefined);
  }
}
