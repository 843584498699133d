import { inject, Service } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import type { AnswerThread } from '../answer-thread';

/** The web site's own pages of the forum, which others find by their search engines. */
@Service()
export class PublicPageService {
  private readonly site = inject(SETTINGS).productionServer;

  /** Has the thread's page drawn anew. Nobody waits for it, and it needs no session. */
  render({ pageName = '' }: AnswerThread): void {
    const query = new URLSearchParams({ page: `${this.site}/kv-ssr${pageName}`, dest: pageName });
    const address = `${this.site}/drills/Render/KvSsrPage.do?${query}`;
    fetch(address, { mode: 'no-cors', credentials: 'omit' }).catch(() => undefined);
  }
}
