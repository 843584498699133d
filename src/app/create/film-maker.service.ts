/*
 * Posts a film as a new item and hands `MakeOnce` what it needs to avoid a second copy: a name for
 * the task, the request itself and a way to look for the item in the user's folder. The item is
 * recognised by its film and its empty title, so the form and the search have to agree.
 */
import { inject, Service } from '@angular/core';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { MakeOnce } from '../core/http/make-once';
import type { Values } from '../core/http/query';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';
import { SectionServices } from '../frame/sections';
import { filmId } from '../ui/sketch-picture';

/** Turns films of the video site into items of the user's own folder, each of them once. */
@Service()
export class FilmMaker {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly sections = inject(SectionServices);
  private readonly stills = inject(SETTINGS).videoStills;
  private readonly once = new MakeOnce<CustomPracticeBean>('customPracticeId');

  /** Nothing when there is no such item, as far as is known. */
  async save(film: string, sport?: Sport): Promise<CustomPracticeBean | undefined> {
    const { user, userProfile } = this.account.currentUser();
    // `home` is NaN if the user has no folder id, and `pupil` is undefined without a profile.
    const [home, pupil] = [Number(user?.psfId), userProfile?.userProfileId];
    const folders = await this.sections.get('folders');
    // Has to be called before the request is made. The function it returns is used later, in
    // `find`.
    const news = folders?.sinceNow(home, pupil);
    // As it was sent: without a word.
    const isIt = ({ externalId, title }: Partial<CustomPracticeBean>) =>
      !title && !!externalId && filmId(externalId) === film;
    // The name joins folder, profile and film, so the same film in another folder or profile is a
    // separate task. With folder 12 and no profile it is "12,,dQ4_9-xZa1b".
    return this.once.make({
      name: [home, pupil, film].join(),
      make: () => this.api.postKv('drills/SaveCustomPractice.do', this.formOf(film, sport)),
      // Gives undefined if the section for folders isn't available or no item matches.
      find: async () => (await news?.())?.media?.find(isIt) as CustomPracticeBean | undefined,
    });
  }

  /**
   * The title must stay empty, because `save` finds the item by that. The profile's id is left out
   * when there is none, and a missing sport is sent as -1.
   */
  private formOf(film: string, sport?: Sport): Values {
    const { user, userProfile } = this.account.currentUser();
    return {
      width: 300,
      height: 200,
      image: `${this.stills}/vi/${film}/hqdefault.jpg`,
      externalId: JSON.stringify({ youtube: film }),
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
