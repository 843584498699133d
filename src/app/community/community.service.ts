import { inject, Service, signal } from '@angular/core';
import {
  BehaviorSubject,
  catchError,
  defer,
  map,
  type Observable,
  of,
  switchMap,
  throwError,
} from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';
import { DetailColumn } from '../viewer/split-view/detail-column';
import {
  type CategoryCounts,
  type CommunityCategory,
  type CommunityPage,
  type CommunitySketch,
  prebuiltFile,
  sketchesOf,
} from './community-sketch';

/** Maximum age of a prebuilt page; ms. */
const MAX_AGE_MS = 120 * 60_000;

interface Listing {
  sport: number;
  category: number;
  offset: number;
  /** When the last drawing of the previous page was changed. */
  before?: number | string;
}

/** Loads public drawings page by page. */
@Service()
export class CommunityService extends DetailColumn {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly server = inject(SETTINGS).productionServer;
  private readonly communityCategoryList = new BehaviorSubject<CommunityCategory[] | undefined>(
    undefined,
  );
  private readonly currentOpenCatIndex = new BehaviorSubject(-1);
  private categoriesOf: number | undefined;
  private readonly failedCategories = signal(false);
  /** Whether the categories failed to load and none are known from before. */
  readonly hasNoCategories = this.failedCategories.asReadonly();

  /** Index of the current page of the listing. */
  cacheOffset = 0;
  /** Category of the last listing; 0 for all categories, and before the first listing. */
  private lastCatId = 0;
  private lastSportCodeId = 0;
  private readonly lookUpLimit = 20;
  /** Whether to skip prebuilt pages, which is an option for staff. */
  alwaysNew = false;

  /** Emits a sport's categories in the user's language; undefined until they are loaded. */
  getCommunityCats({ sportCodeId }: Sport): Observable<CommunityCategory[] | undefined> {
    if (sportCodeId !== this.categoriesOf) this.communityCategoryList.next(undefined);
    this.categoriesOf = sportCodeId;
    const language = this.account.currentUser().user?.userLangCode;
    const address = `${this.server}/drills/PublicCustomPracticeCounts.do`;
    const fail = () => {
      if (sportCodeId !== this.categoriesOf) return;
      this.failedCategories.set(!this.communityCategoryList.value);
    };
    this.failedCategories.set(false);
    this.api.getKv<CategoryCounts | undefined>(address).subscribe({
      next: (reply) => {
        if (!Array.isArray(reply)) return fail();
        const known = reply.find(({ languageCode }) => languageCode === language);
        const sport = known?.sports?.find((one) => one.sportCodeId === sportCodeId);
        if (sport && sportCodeId === this.categoriesOf) {
          this.communityCategoryList.next(sport.categories ?? []);
        }
      },
      error: fail,
    });
    return this.communityCategoryList.asObservable();
  }

  setCurrentCatIndex(index: number): void {
    this.currentOpenCatIndex.next(index);
  }

  /** Emits the index of the chosen category; -1 for all categories. */
  getCurrentOpenCatIndex(): Observable<number> {
    return this.currentOpenCatIndex.asObservable();
  }

  /**
   * Loads one page: the first page of a new category or sport, otherwise the page `cacheOffset`.
   */
  openCatInfo(
    cat: CommunityCategory | undefined,
    { sportCodeId = 0 }: Sport,
    before?: number | string,
  ): Observable<CommunitySketch[]> {
    const category = cat?.sportCategoryId ?? 0;
    if (category !== this.lastCatId || sportCodeId !== this.lastSportCodeId) this.cacheOffset = 0;
    this.lastCatId = category;
    this.lastSportCodeId = sportCodeId;
    const listing = { sport: sportCodeId, category, offset: this.cacheOffset, before };
    return this.readPage(listing).pipe(map(sketchesOf));
  }

  /** Loads a displayed page again, without changing the current page of the listing. */
  readAgain(offset: number, before?: number | string): Observable<CommunitySketch[]> {
    const { lastCatId: category, lastSportCodeId: sport } = this;
    return this.readPage({ sport, category, offset, before }).pipe(map(sketchesOf));
  }

  /** Loads the next page. If that fails, the next call requests the same page. */
  getMoreContent(
    before: number | string | undefined,
    sport: Sport,
    cat?: CommunityCategory,
  ): Observable<CommunitySketch[]> {
    const offset = ++this.cacheOffset;
    return this.openCatInfo(cat, sport, before).pipe(
      catchError((error) => {
        if (this.cacheOffset === offset) this.cacheOffset--;
        return throwError(() => error);
      }),
    );
  }

  private readPage(listing: Listing): Observable<CommunityPage> {
    const live = defer(() => this.loadCommunity(listing));
    if (this.alwaysNew) return live;
    const { sport, category, offset } = listing;
    const query = { jsonFile: prebuiltFile(sport, category, offset), d: Date.now() };
    return this.api.getApiData<CommunityPage>('drills/jsonImport.jsp', query, { ttl: -1 }).pipe(
      catchError(() => of({ body: undefined })),
      switchMap(({ body }) => (isFresh(body) ? of(body) : live)),
    );
  }

  private loadCommunity({ sport, category, offset, before }: Listing): Observable<CommunityPage> {
    const isLater = offset > 0 && before !== undefined;
    const query = {
      'scId[0]': sport,
      ...(isLater && { co: offset, before }),
      sportCatId: category || undefined,
      limit: this.lookUpLimit,
      forward: 'json',
    };
    return this.api.getKv<CommunityPage | undefined>('drills/Sketches/FindPublic.do', query).pipe(
      map((reply) => {
        if (typeof reply !== 'object' || !reply) throw new Error('The reply holds no drawings.');
        return reply;
      }),
    );
  }
}

function isFresh(page: CommunityPage | undefined): page is CommunityPage {
  const made = page && 'cachedTimestamp' in page ? page.cachedTimestamp : undefined;
  return !!made && made > Date.now() - MAX_AGE_MS;
}
