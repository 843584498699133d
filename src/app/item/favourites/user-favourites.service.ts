import { inject, Service } from '@angular/core';
import { BehaviorSubject, combineLatest, firstValueFrom, type Observable, Subject } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import { firstSignedInUser } from '../../account/user-record';
import { ApiService } from '../../core/api.service';
import { escapeHtml, haveSameText } from '../../core/compare';
import type { Values } from '../../core/http/query';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { tryReadLenient } from '../../core/lenient-reader';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { SectionServices } from '../../frame/sections';
import type { IconName } from '../../ui/icon/icon-name';
import { NoticeService } from '../../ui/notice.service';
import {
  changeRecord,
  dropFavourite,
  type FavouriteItem,
  type FavouriteLists,
  findRated,
  listsFor,
  rateItem,
  type UserFavourites,
  type UserRating,
} from './user-favourites';

/** A drawing with the average of all its ratings. */
interface RatedSketch {
  customPracticeId: number;
  rating: number;
}

/**
 * Holds the user's favourite and rated items of the current sport. Actions reject if the server
 * didn't save the change, so that the caller can keep the user's text.
 */
@Service()
export class UserFavouritesService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly actions = inject(UserActionService);
  private readonly notices = inject(NoticeService);
  private readonly sections = inject(SectionServices);
  private readonly userFavourites = new BehaviorSubject<UserFavourites | undefined>(undefined);
  private readonly failed = new BehaviorSubject(false);
  private readonly rated = new Subject<RatedSketch>();
  /** Emits a drawing after the user has rated it. */
  readonly ratedSketches = this.rated.asObservable();
  /** Emits true if the current sport's lists could not be loaded. */
  readonly hasFailed = this.failed.asObservable();
  private currentSport: number | undefined;
  /**
   * Counts the changes made here. Lists requested before a change are outdated and requested again.
   */
  private edits = 0;

  constructor() {
    // The sport may be known from the address before the user is signed in.
    const { currentSport } = this.account.sportService;
    combineLatest([currentSport, this.account.loggedInUser.pipe(firstSignedInUser())]).subscribe(
      ([{ sportCodeId }]) => {
        if (!sportCodeId) return;
        this.currentSport = sportCodeId;
        this.getUserFavourites();
      },
    );
  }

  /** Returns the stream of lists. Loads the current sport's lists if they aren't there yet. */
  getUserFavourites(): Observable<UserFavourites | undefined> {
    if (this.currentSport && this.userFavourites.value?.sportCodeId !== this.currentSport) {
      this.getFreshFavs();
    }
    return this.getMyFavourites();
  }

  getMyFavourites(): Observable<UserFavourites | undefined> {
    return this.userFavourites.asObservable();
  }

  /** Reloads the lists, because items may have been renamed, rated or deleted elsewhere. */
  refresh(): void {
    // Otherwise the first request is still running.
    if (this.userFavourites.value || this.failed.value) this.getFreshFavs();
  }

  getFreshFavs(): void {
    const { edits, currentSport: sportCodeId } = this;
    const { user } = this.account.currentUser();
    if (!sportCodeId || !user) return;
    const isWanted = () => sportCodeId === this.currentSport;
    const fail = () => {
      if (isWanted()) this.failed.next(this.userFavourites.value?.sportCodeId !== sportCodeId);
    };
    this.failed.next(false);
    const params = { uaId: user.userAccountId, scId: sportCodeId, limit: 10 };
    this.api.getKv<FavouriteLists>('drills/UsersFavourites.do', params, { ttl: 60_000 }).subscribe({
      next: (favourites) => {
        if (!isWanted()) return;
        if (edits !== this.edits) this.getFreshFavs();
        else if (favourites && typeof favourites === 'object') {
          // A reply may leave out empty lists.
          const lists = { ...favourites };
          lists.drills ??= [];
          lists.chalkboards ??= [];
          this.userFavourites.next({ sportCodeId, favourites: lists });
        } else fail();
      },
      error: fail,
    });
  }

  favThis(customPracticeId: number, sketch: CustomPracticeBean): Promise<true> {
    const item = { kind: 'chalkboards', record: sketch } as const;
    return this.favourite('drills/Sketches/FavoriteThis.do', { customPracticeId }, item);
  }

  unFavThis(customPracticeId: number, sketch: CustomPracticeBean): Promise<true> {
    const item = { kind: 'chalkboards', record: sketch } as const;
    return this.unfavourite('drills/Sketches/UnFavoriteThis.do', { customPracticeId }, item);
  }

  addToFavourites(pvId: number, drill: IDrill): Promise<true> {
    const item = { kind: 'drills', record: drill } as const;
    return this.favourite('drills/AddToFavourites.do', { pvId }, item);
  }

  removeFromFavourites(pvId: number, drill: IDrill): Promise<true> {
    const item = { kind: 'drills', record: drill } as const;
    return this.unfavourite('drills/RemoveFromFavourites.do', { pvId }, item);
  }

  private async favourite(path: string, query: Values, item: FavouriteItem): Promise<true> {
    const isFavourite = ({ favouriteTimestamp }: UserRating) => isSet(favouriteTimestamp);
    await this.ask(path, query, item, isFavourite);
    this.checkUserAction();
    const favouriteTimestamp = Date.now();
    this.edit(item, (lists) => rateItem(lists, item, { favouriteTimestamp }));
    this.say('far-thumbs-up', 'favourited');
    return true;
  }

  private async unfavourite(path: string, query: Values, item: FavouriteItem): Promise<true> {
    const isNone = ({ favouriteTimestamp }: UserRating) => !isSet(favouriteTimestamp);
    await this.ask(path, query, item, isNone);
    this.edit(item, (lists) => dropFavourite(lists, item));
    this.say('far-sad-tear', 'unfavourited');
    return true;
  }

  /** `afterComment` hides the notice, because the comment that follows shows its own. */
  async rateDrill(
    drill: IDrill | undefined,
    customPractice: CustomPracticeBean | undefined,
    score: number,
    afterComment = false,
  ): Promise<true> {
    const item = itemOf(drill, customPractice);
    const [path, query] = drill
      ? ['drills/RateDrill.do', { pvId: drill.practiceVariantId, rating: score, forward: 'json' }]
      : [
          'drills/Sketches/Rate.do',
          { customPracticeId: customPractice?.customPracticeId, rating: score },
        ];
    const isMatch = (marks: UserRating) => Number(marks.rating) === score && marks;
    const whole = await this.ask(path, query, item, isMatch, readRecord<UserRating>).catch(
      (error) => {
        console.error('RateDrill.do', error);
        throw error;
      },
    );
    const { rating, ratingDate, ratingDateTimestamp } = whole;
    this.checkUserAction();
    this.edit(item, (lists) =>
      rateItem(lists, item, { rating, ratingDate, ratingDateTimestamp }, whole),
    );
    if (!afterComment) this.say('far-star', 'rated');
    if (item.kind === 'chalkboards') void this.readAverage(item);
    return true;
  }

  /** Updates the stars on a drawing's cards, which show the average of all users. */
  private async readAverage(item: FavouriteItem & { kind: 'chalkboards' }): Promise<void> {
    const { customPracticeId } = item.record;
    const request = this.api.getKv<Partial<RatedSketch> | null>('drills/JSON/CustomPractice.do', {
      cpId: customPracticeId,
    });
    const { rating } = (await firstValueFrom(request).catch(() => undefined)) ?? {};
    if (rating === undefined) return;
    this.rated.next({ customPracticeId, rating });
    this.edit(item, (lists) => changeRecord(lists, item, { rating }));
  }

  async commentDrill(
    drill: IDrill | undefined,
    customPractice: CustomPracticeBean | undefined,
    comment: string,
  ): Promise<true> {
    const item = itemOf(drill, customPractice);
    const path = `drills/${drill ? 'SaveDrillComment' : 'Sketches/SaveComment'}.do`;
    const query = {
      pvId: drill?.practiceVariantId,
      customPracticeId: drill ? undefined : customPractice?.customPracticeId,
      comment,
      forward: 'json',
    };
    const isMatch = ({ commentText = '' }: UserRating) =>
      haveSameText(escapeHtml(commentText), escapeHtml(comment)) && { comment: commentText };
    const saved = await this.ask(path, query, item, isMatch, readRecord<{ comment?: string }>);
    const current = this.userFavourites.value;
    if (current && findRated(listsFor(current, item), item)) {
      const changes = { commentText: saved.comment, comment: saved };
      this.edit(item, (lists) => rateItem(lists, item, changes));
    } else {
      this.getFreshFavs();
    }
    this.say('far-comment-dots', 'saved');
    return true;
  }

  checkUserAction(): void {
    this.actions.recordUserAction('hasFavourite');
    void this.sections.get('levelUp').then((levelUp) => levelUp?.getlevelUp());
  }

  /**
   * Sends a change. If no reply arrives, `isMatch` decides from the item's record on the server
   * whether the change was made. So it must compare everything that is sent: a field left out could
   * make an old record look like the change.
   */
  private ask<T = true>(
    path: string,
    query: Values,
    item: FavouriteItem,
    isMatch: (marks: UserRating) => T | false,
    read?: (reply: string) => T | undefined,
  ): Promise<T> {
    const find = async () => isMatch(await this.marksOnServer(item));
    return sendAndConfirm(this.api.getKvText(path, query), { read, find });
  }

  private async marksOnServer(item: FavouriteItem): Promise<UserRating> {
    const uaId = this.account.currentUser().user?.userAccountId;
    const sport = Number(item.record.sportCodeId);
    const query = { uaId, scId: sport > 0 ? sport : this.currentSport, limit: 10 };
    const request = this.api.getKv<FavouriteLists | null>('drills/UsersFavourites.do', query);
    const lists = await firstValueFrom(request);
    if (!lists || typeof lists !== 'object') throw new Error('The reply has no lists.');
    return findRated(lists, item)?.userRating ?? {};
  }

  /** Changes the lists in place and publishes them, or reloads them if they are missing. */
  private edit(item: FavouriteItem, change: (lists: FavouriteLists) => void): void {
    this.edits++;
    const current = this.userFavourites.value;
    // After a change of sport, the old lists stay here until the new ones are loaded.
    if (!current || current.sportCodeId !== this.currentSport) {
      this.getFreshFavs();
      return;
    }
    change(listsFor(current, item));
    this.userFavourites.next({ ...current });
  }

  private say(icon: IconName, word: string): void {
    this.notices.show(icon, `drill.intModal.${word}`);
  }
}

const isSet = (time?: number): boolean => Number(time) > 0;

function readRecord<T extends object>(reply: string): T | undefined {
  const record = tryReadLenient<T>(reply);
  return record && typeof record === 'object' ? record : undefined;
}

function itemOf(
  drill: IDrill | undefined,
  customPractice: CustomPracticeBean | undefined,
): FavouriteItem {
  return drill
    ? { kind: 'drills', record: drill }
    : { kind: 'chalkboards', record: customPractice as CustomPracticeBean };
}
