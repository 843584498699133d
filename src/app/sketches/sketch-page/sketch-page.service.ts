import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { directoryFromId } from '../../core/general-utils.service';
import { accepted } from '../../core/http/accepted';

import type { RatingPerson, RelatedContent } from '../../drills/drill';
import { RelatedContentService } from '../../drills/related-content.service';
import type { Sketch } from '../sketch';

/** Fetches what an item's page shows beyond the record that opened it. */
@Service()
export class SketchPageService {
  private readonly api = inject(ApiService);
  private readonly related = inject(RelatedContentService);

  async authorOf(authorId: number): Promise<RatingPerson | undefined> {
    const query = `uaId=${authorId}&options={%22userAccount%22:true}&dec=none`;
    const reply = await this.ask<{ userAccount?: RatingPerson }>('/drills/User.do', query, 30_000);
    return reply?.userAccount;
  }

  /** The item as which a film of the video site is kept already. */
  storedFilm(film: string, sportCodeId: number): Promise<Sketch | undefined> {
    const query = `youTubeExternalId=${encodeURIComponent(film)}&sportCodeId=${sportCodeId}&dec=none`;
    return this.ask('drills/CheckTubeAdapter.do', query);
  }

  /** Keeps a found film as an item, which can then be rated, shared and put into plans. */
  storeFilm({ kvVidId = '', title = '', description = '', thumb = '', sportCodeId }: Sketch) {
    const query =
      `dec=none&youTubeAdapter=true&youTubeExternalId=${encodeURIComponent(kvVidId)}` +
      `&youTubeTitle=${encodeURIComponent(title)}&description=${encodeURIComponent(description)}` +
      `&thumb=${encodeURIComponent(thumb)}&sportCodeId=${sportCodeId}&adminConvert=true`;
    return this.ask<Sketch>('/drills/Sketches/ConvertToSketch.do', query);
  }

  loadRelated(sketch: Sketch, show: (content: RelatedContent) => void): Promise<void> {
    const { customPracticeId: id, sportCodeId } = sketch;
    return this.related.load(
      {
        file: `/relatedContent/sketches${directoryFromId(id)}/drills.js`,
        query: `scId=${sportCodeId}&cpId=${id}&options={"drills":true, "questions": true}&limit=4&lc=en`,
      },
      show,
    );
  }

  private async ask<T>(path: string, query: string, ttl = -1): Promise<T | undefined> {
    const reply = await firstValueFrom(this.api.getKvText(path, query, ttl)).catch(() => '');
    if (!accepted(reply)) return undefined;
    try {
      return JSON.parse(reply) ?? undefined;
    } catch {
      // Such as "none".
      return undefined;
    }
  }
}
