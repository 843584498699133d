import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import type { Values } from '../../core/http/query';
import { tryReadLenient } from '../../core/lenient-reader';
import type { IDrill } from '../../core/records/drill';
import type { CardPlan } from '../../ui/cards/session-card.component';

/** A promise to the server's own cache, in seconds. */
const DAY = 86_400;
/** After so long a prebuilt file is only shown until a new list comes; ms. */
const FRESH = 14 * 86_400_000;

export interface RelatedContent {
  /** When a prebuilt file was made; epoch ms. */
  cachedTimestamp?: number;
  drills?: IDrill[];
  sessions?: CardPlan[];
  /** Threads of the forum. */
  questions?: unknown[];
}

/** Where an item's related content is found: built ahead, or worked out for a query. */
export interface RelatedSource {
  file: string;
  /** Nothing when the server can't work it out. */
  query: Values | undefined;
}

/** Finds what goes with a drill or a user-made item. */
@Service()
export class RelatedContentService {
  private readonly api = inject(ApiService);

  /**
   * First from the prebuilt file, then from the server where that is old or was never built. Each
   * list that comes is handed to `show`.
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
      // Only this status says that the file was never built.
      if (status !== 500) return show({});
    }
    const fresh = await this.fetch(query);
    if (fresh || !isShown) show(fresh ?? {});
  }

  /** As the server works it out now; nothing when it can't. */
  async fetch(query: Values | undefined): Promise<RelatedContent | undefined> {
    if (!query) return undefined;
    const request = this.api.getKvText('/drills/RelatedContent.do', query);
    const reply = await firstValueFrom(request).catch(() => undefined);
    return reply === undefined ? undefined : tryReadLenient<RelatedContent>(reply);
  }
}

function isFresh({ cachedTimestamp }: RelatedContent): boolean {
  return !!cachedTimestamp && cachedTimestamp > Date.now() - FRESH;
}
