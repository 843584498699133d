/*
 * Saves a video by posting a form through `PostOnceService`, which also gets the ids known
 * beforehand and a way to look for the new item. That search serves to tell whether a request
 * without a clear answer was saved after all. It relies on the form: new items have an empty title
 * and hold the video's id in `externalId`.
 */
import { inject, Service } from '@angular/core';
import { PostOnceService } from '../account/post-once.service';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import type { Values } from '../core/http/query';
import { type Perhaps, recordWith } from '../core/http/send-and-confirm';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';
import { SectionServices } from '../frame/sections';
import { videoId } from '../ui/sketch-picture';

/** Saves YouTube videos as items in the user's own folder, without duplicates after a retry. */
@Service()
export class VideoSaver {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly sections = inject(SectionServices);
  private readonly stills = inject(SETTINGS).videoStills;
  private readonly once = inject(PostOnceService);

  /** Resolves to the new item. Rejects unless the server is known to have saved it. */
  async save(video: string, sport?: Sport): Promise<CustomPracticeBean> {
    const { user, userProfile } = this.account.currentUser();
    // The folder to save in and, if there is one, the profile. Both are needed again to read that
    // folder in `find`.
    const [home, pupil] = [Number(user?.psfId), userProfile?.userProfileId];
    const folders = await this.sections.get('folders');
    // New items are saved without a title.
    const isMatch = ({ externalId, title }: Partial<CustomPracticeBean>) =>
      !title && !!externalId && videoId(externalId) === video;
    // The draft's key depends only on the video, so another attempt with the same video has the
    // same key. The known ids are those of the items in the folder before the request.
    return this.once.post({
      draftKey: `film ${video}`,
      known: (folders?.known(home).media ?? []).map(idOf),
      request: this.api.postKv('drills/SaveCustomPractice.do', this.formOf(video, sport)),
      read: recordWith<CustomPracticeBean>('customPracticeId'),
      // Reads the folder again and accepts only an untitled item with this video and an id above
      // `newest`. If `newest` is 50 and items 48 and 51 both show the video, 51 is the new one,
      // and 48 was there before. Without the section for folders nothing is found.
      find: async (newest) => {
        const media = (await folders?.readNow(home, pupil))?.media ?? [];
        return media.find(
          (one) => idOf(one) > newest && isMatch(one),
        ) as Perhaps<CustomPracticeBean>;
      },
    });
  }

  /**
   * `isMatch` in `save` depends on the empty title and on `externalId`, so change them together. A
   * missing sport is sent as -1.
   */
  private formOf(videoId: string, sport?: Sport): Values {
    const { user, userProfile } = this.account.currentUser();
    return {
      width: 300,
      height: 200,
      image: `${this.stills}/vi/${videoId}/hqdefault.jpg`,
      externalId: JSON.stringify({ youtube: videoId }),
      sfId: user?.psfId ?? '',
      title: '',
      description: '',
      sportCategoryId: -1,
      ...(userProfile?.userProfileId && { userProfileId: userProfile.userProfileId }),
      cpId: -1,
      privateContent: true,
      sportCodeId: sport?.sportCodeId ?? -1,
      customType: 'CHLK',
      forward: 'ajax',
    };
  }
}

/**
 * An item without an id counts as 0, so it never ranks above a saved one with a positive id.
 */
const idOf = ({ customPracticeId = 0 }: Partial<CustomPracticeBean>): number => customPracticeId;
