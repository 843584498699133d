import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import type { Values } from '../../core/http/query';
import { tryReadLenient } from '../../core/lenient-reader';
import type { IDrill } from '../../core/records/drill';
import type { CardPlan } from '../../ui/cards/session-card.component';

/** How long the server may cache the file, in seconds. */
const DAY = 86_400;
/** A prebuilt file older than this is replaced as soon as a new list arrives (ms). */
const MAX_AGE_MS = 14 * 86_400_000;

export interface RelatedContent {
  /** When the prebuilt file was made (epoch ms). */
  cachedTimestamp?: number;
  drills?: IDrill[];
  sessions?: CardPlan[];
  /** Threads of the forum. */
  questions?: unknown[];
}

/** Where to get an item's related content: from a prebuilt file, or with a query to the server. */
export interface RelatedSource {
  file: string;
  /** Undefined if the server can't compute the content. */
  query: Values | undefined;
}

/** Loads the content related to a drill or user-made item. */
@Service()
export class RelatedContentService {
  private readonly api = inject(ApiService);

  /**
   * Loads the prebuilt file, then asks the server if the file is old or doesn't exist. Calls `show`
   * with each result.
   */
  async load({ file, query }: RelatedSource, show: (content: RelatedContent) => void) {
    const params = { jsonFile: file, d: Date.now() };
    let isShown = false;
    try {
      const reply = await firstValueFrom(
        this.api.getKvText('/drills/jsonImport.jsp', params, { ttl: DAY }),
      );
      const content = tryReadLenient<RelatedContent>(reply);
      show(content ?? {});
      if (!content || isFresh(content)) return;
      isShown = true;
    } catch (status) {
      // Only status 500 means that the file doesn't exist.
      if (status !== 500) return show({});
    }
    const fresh = await this.fetch(query);
    if (fresh || !isShown) show(fresh ?? {});
  }

  /** Asks the server to compute the content. Resolves to undefined if it can't. */
  async fetch(query: Values | undefined): Promise<RelatedContent | undefined> {
    if (!query) return undefined;
    const request = this.api.getKvText('/drills/RelatedContent.do', query);
    const reply = await firstValueFrom(request).catch(() => undefined);
    return reply === undefined ? undefined : tryReadLenient<RelatedContent>(reply);
  }
}

function isFresh({ cachedTimestamp }: RelatedContent): boolean {
  return !!cachedTimestamp && cachedTimestamp > Date.now() - MAX_AGE_MS;
}
