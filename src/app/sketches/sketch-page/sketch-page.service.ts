import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { directoryFromId } from '../../core/general-utils.service';
import { accepted } from '../../core/http/accepted';

import type { Values } from '../../core/http/query';
import { readJson } from '../../core/read-json';
import type { RelatedContent } from '../../item/related/related-content.service';
import { RelatedContentService } from '../../item/related/related-content.service';
import type { Sketch } from '../sketch';

const WANTED = '{"drills":true, "questions": true}';

/** Fetches what an item's page shows beyond the record that opened it. */
@Service()
export class SketchPageService {
  private readonly api = inject(ApiService);
  private readonly related = inject(RelatedContentService);

  /** The item as which a film of the video site is kept already. */
  storedFilm(film: string, sportCodeId: number): Promise<Sketch | undefined> {
    return this.ask('drills/CheckTubeAdapter.do', { youTubeExternalId: film, sportCodeId });
  }

  /** Keeps a found film as an item, which can then be rated, shared and put into plans. */
  storeFilm({ kvVidId = '', title = '', description = '', thumb = '', sportCodeId }: Sketch) {
    return this.ask<Sketch>('/drills/Sketches/ConvertToSketch.do', {
      youTubeAdapter: true,
      youTubeExternalId: kvVidId,
      youTubeTitle: title,
      description,
      thumb,
      sportCodeId,
      adminConvert: true,
    });
  }

  loadRelated(sketch: Sketch, show: (content: RelatedContent) => void): Promise<void> {
    const { customPracticeId: id, sportCodeId } = sketch;
    return this.related.load(
      {
        file: `/relatedContent/sketches${directoryFromId(id)}/drills.js`,
        query: { scId: sportCodeId, cpId: id, options: WANTED, limit: 4, lc: 'en' },
      },
      show,
    );
  }

  private async ask<T>(path: string, query: Values): Promise<T | undefined> {
    const reply = await firstValueFrom(this.api.getKvText(path, query)).catch(() => '');
    // Some replies are a mere "none".
    return accepted(reply) ? (readJson<T>(reply) ?? undefined) : undefined;
  }
}
