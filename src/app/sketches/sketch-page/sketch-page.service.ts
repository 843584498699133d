import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { UserProfileService } from '../../account/user-profile.service';
import { ApiService } from '../../core/api.service';
import { directoryFromId } from '../../core/general-utils.service';
import type { Values } from '../../core/http/query';
import { recordWith } from '../../core/http/send-and-confirm';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import type { Person } from '../../core/records/person';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import type { RelatedContent } from '../../item/related/related-content.service';
import { RelatedContentService } from '../../item/related/related-content.service';
import type { Sketch } from '../sketch';

const WANTED = '{"drills":true, "questions": true}';

/** Loads what an item's page shows in addition to the item's record. */
@Service()
export class SketchPageService {
  private readonly api = inject(ApiService);
  private readonly houseAccount = inject(SETTINGS).houseAccountId;
  private readonly overlay = inject(LoadingOverlayService);
  private readonly profiles = inject(UserProfileService);
  private readonly related = inject(RelatedContentService);
  private readonly toasts = inject(ToastService);

  /** Returns the stored item of a video from the video site, if there is one. */
  storedVideo(videoId: string, sportCodeId: number): Promise<Sketch | undefined> {
    return this.ask('drills/CheckTubeAdapter.do', { youTubeExternalId: videoId, sportCodeId });
  }

  /**
   * Stores a video from the video site as an item, so that it can be rated, shared and put into
   * plans. If that fails, tells the user and resolves to nothing.
   */
  async storeVideo({
    kvVidId = '',
    title = '',
    description = '',
    thumb = '',
    sportCodeId,
  }: Sketch) {
    const query = {
      youTubeAdapter: true,
      youTubeExternalId: kvVidId,
      youTubeTitle: title,
      description,
      thumb,
      sportCodeId,
      adminConvert: true,
    };
    const stored = await this.overlay.during(() =>
      this.ask('/drills/Sketches/ConvertToSketch.do', query),
    );
    if (!stored) {
      void this.toasts.presentToast('The menu of this video could not be opened. Try again later.');
    }
    return stored;
  }

  /** Returns the author in the item's record. The house account doesn't count as an author. */
  authorIn({ user }: Sketch): Sketch['user'] {
    const isSomebody = user?.fullName && Number(user.userAccountId) !== this.houseAccount;
    return isSomebody ? user : undefined;
  }

  /** Loads the author if the item's record has none. */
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
    // Some replies are only the text "none".
    return recordWith<Sketch>('customPracticeId')(reply);
  }
}
