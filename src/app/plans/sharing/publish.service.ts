import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { hasValues } from '../../core/compare';
import type { Values } from '../../core/http/query';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { passCodeIn, publishedAddress, publishIdIn } from '../../plan/published-link';

/** The public link of a plan. */
export interface PublishedLink {
  link: string;
  /** Empty if the link has none. */
  passCode: string;
}

/** Publishes plans under public links. */
@Service()
export class PublishService {
  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;

  /** Resolves to null if the plan is not public; rejects if the server doesn't say. */
  async check(seId: number): Promise<PublishedLink | null> {
    const found = await sendAndConfirm(this.ask('CheckPublishedSession', { seId }), {
      read: (page) => (page.includes('Publish Session') ? 'none' : this.linkIn(page)),
    });
    return found === 'none' ? null : found;
  }

  /**
   * Creates the link or changes its pass code. An empty pass code removes the protection; without
   * one, an existing link keeps its own.
   */
  publish(seId: number, passCode?: string): Promise<PublishedLink> {
    return sendAndConfirm(this.ask('PublishSession', { seId, p: passCode }), {
      read: (page) => {
        const link = this.linkIn(page);
        // The server ignores the code if the user may no longer edit the plan.
        return link && hasCode(link, passCode) && { ...link, passCode: passCode ?? link.passCode };
      },
      find: async () => {
        const now = await this.check(seId);
        return now && hasCode(now, passCode) && now;
      },
    });
  }

  private ask(action: string, query: Values): Observable<string> {
    const address = `${this.mainServer}/drills/${action}.do`;
    return this.api.getKvText(address, query, { page: true });
  }

  private linkIn(page: string): PublishedLink | undefined {
    const id = publishIdIn(page);
    return id
      ? { link: publishedAddress(this.mainServer, id), passCode: passCodeIn(page) }
      : undefined;
  }
}

/** Whether the link has this pass code. Without a code, any will do. */
const hasCode = (link: PublishedLink, passCode?: string): boolean =>
  passCode === undefined || hasValues(link, { passCode });
