import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { directoryFromId } from '../../core/general-utils.service';
import { recordWith } from '../../core/http/have-done';
import { UserProfileService } from '../../account/user-profile.service';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import type { Person } from '../../core/records/person';
import { SETTINGS } from '../../core/settings';

import type { Values } from '../../core/http/query';
import type { RelatedContent } from '../../item/related/related-content.service';
import { RelatedContentService } from '../../item/related/related-content.service';
import type { Sketch } from '../sketch';

const WANTED = '{"drills":true, "questions": true}';

/** Fetches what an item's page shows beyond the record that opened it. */
@Service()
export class SketchPageService {
  private readonly api = inject(ApiService);
  private readonly houseAccount = inject(SETTINGS).houseAccountId;
  private readonly overlay = inject(LoadingOverlayService);
  private readonly profiles = inject(UserProfileService);
  private readonly related = inject(RelatedContentService);

  /** The item as which a film of the video site is kept already. */
  storedFilm(film: string, sportCodeId: number): Promise<Sketch | undefined> {
    return this.ask('drills/CheckTubeAdapter.do', { youTubeExternalId: film, sportCodeId });
  }

  /** Keeps a found film as an item, which can then be rated, shared and put into plans. */
  storeFilm({ kvVidId = '', title = '', description = '', thumb = '', sportCodeId }: Sketch) {
    const query = {
      youTubeAdapter: true,
      youTubeExternalId: kvVidId,
      youTubeTitle: title,
      description,
      thumb,
      sportCodeId,
      adminConvert: true,
    };
    return this.overlay.during(() => this.ask('/drills/Sketches/ConvertToSketch.do', query));
  }

  /** The item's author, as far as its record tells; the house account stands for nobody. */
  authorIn({ user }: Sketch): Sketch['user'] {
    const isSomebody = user?.fullName && Number(user.userAccountId) !== this.houseAccount;
    return isSomebody ? user : undefined;
  }

  /** Looks up an author whom the item's record leaves out. */
  async findAuthor({ authorId, user }: Sketch): Promise<Person | undefined> {
    if (user || authorId === this.houseAccount) return undefined;
    return this.profiles.authorOf(Number(authorId));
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

  private async ask(path: string, query: Values): Promise<Sketch | undefined> {
    const reply = await firstValueFrom(this.api.getKvText(path, query)).catch(() => '');
    // Some replies are a mere "none".
    return recordWith<Sketch>('customPracticeId')(reply);
  }
}
