import { inject, Service } from '@angular/core';
import { ApiService } from '../../core/api.service';
import { haveDone } from '../../core/http/have-done';
import type { Values } from '../../core/http/query';
import { SETTINGS } from '../../core/settings';
import { passCodeIn, publishedAddress, publishIdIn } from '../../plan/published-link';

/** The public link of a plan. */
export interface PublishedLink {
  link: string;
  /** Empty without one. */
  passCode: string;
}

/** Makes plans public, and knows their links. */
@Service()
export class PublishService {
  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;

  /** Null while the plan is not public; fails when the server does not tell. */
  async check(sessionEntityId: number): Promise<PublishedLink | null> {
    const reply = await this.ask('CheckPublishedSession', { seId: sessionEntityId });
    return reply.includes('Publish Session') ? null : this.read(reply);
  }

  /** Makes the link, or changes its pass code; an empty one takes the protection away. */
  async publish(sessionEntityId: number, passCode: string): Promise<PublishedLink> {
    const query = { seId: sessionEntityId, p: passCode };
    return { ...this.read(await this.ask('PublishSession', query)), passCode };
  }

  /** Makes a plan public as it is: a link that it has keeps its pass code. */
  async makePublic(sessionEntityId: number): Promise<void> {
    await this.ask('PublishSession', { seId: sessionEntityId });
  }

  private ask(action: string, query: Values): Promise<string> {
    const address = `${this.mainServer}/drills/${action}.do`;
    return haveDone(this.api.getKvText(address, query, { page: true }), { read: (page) => page });
  }

  private read(reply: string): PublishedLink {
    const id = publishIdIn(reply);
    if (!id) throw new Error('The reply has no link.');
    return { link: publishedAddress(this.mainServer, id), passCode: passCodeIn(reply) };
  }
}
