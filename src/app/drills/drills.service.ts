import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, map, type Observable, take } from 'rxjs';
import { ApiService } from '../core/api.service';
import { FeedbackService } from '../core/diagnostics/feedback.service';
import { tryReadLenient } from '../core/lenient-reader';
import type { IDrill } from '../core/records/drill';
import type { SportDefinition } from '../core/sports/sport-definition';
import type { CategoryIndex, RecentDrill, SportCategory } from './drill';

export type ChildState = '' | 'open';

/** How long the lists may be cached, in seconds: most of a day. */
const LONG = 60_000;

type ListedSport = Pick<SportDefinition, 'sportCodeId' | 'drillsDirectory'>;

/** Knows which category and drill are open, and loads their lists. */
@Service()
export class DrillsService {
  private readonly api = inject(ApiService);
  private readonly feedback = inject(FeedbackService);

  private readonly sportCategoryBehaviourSubject = new BehaviorSubject<SportCategory[] | undefined>(
    undefined,
  );
  private readonly sportCategoryPracticesBehaviourSubject = new BehaviorSubject<
    IDrill[] | undefined
  >(undefined);
  private readonly currentOpenDrillIndex = new BehaviorSubject(-1);
  private readonly currentOpenCatIndex = new BehaviorSubject(-1);
  private readonly childOpen = new BehaviorSubject<ChildState>('');
  private readonly subChildOpen = new BehaviorSubject<ChildState>('');
  private readonly missingLists = new BehaviorSubject<readonly string[]>([]);

  /** All lists of categories loaded so far, by sport code. */
  private readonly recentSportCats = new Map<number, SportCategory[]>();
  private readonly reportedBroken: string[] = [];
  private wantedSport = -1;
  private wantedIndex = '';
  /** The sport that the current list of categories belongs to. */
  sportCatsSport = -1;
  /**
   * Address of the index from which the current list of drills was loaded. It identifies the
   * category.
   */
  practicesIndex = '';
  recentDrill: RecentDrill = {};
  currentSport: Partial<SportDefinition> = {};
  lastCat: SportCategory | undefined;

  getChildOpen(): Observable<ChildState> {
    return this.childOpen.asObservable();
  }
  getSubChildOpen(): Observable<ChildState> {
    return this.subChildOpen.asObservable();
  }
  /** Emits -1 while no drill is open. */
  getCurrentOpenDrillIndex(): Observable<number> {
    return this.currentOpenDrillIndex.asObservable();
  }
  getCurrentSportCategory(): Observable<SportCategory[] | undefined> {
    return this.sportCategoryBehaviourSubject.asObservable();
  }
  getCurrentCatPractices(): Observable<IDrill[] | undefined> {
    return this.sportCategoryPracticesBehaviourSubject.asObservable();
  }
  /** Emits -1 while no category is open. */
  getCurrentOpenCatIndex(): Observable<number> {
    return this.currentOpenCatIndex.asObservable();
  }

  /** Emits the addresses of lists that could not be loaded. A new request removes its address. */
  getMissingLists(): Observable<readonly string[]> {
    return this.missingLists.asObservable();
  }

  setChildOpen(value: ChildState, _reason?: string): void {
    this.childOpen.next(value);
  }

  setSubChildOpen(value: ChildState, _reason?: string): void {
    if (!value && innerWidth >= 768) this.setCurrentIndex(-1);
    if (value && !this.childOpen.value) this.childOpen.next('open');
    this.subChildOpen.next(value);
  }

  setCurrentIndex(index: number): void {
    if (index >= 0) {
      this.recentDrill = {
        url: location.href,
        drillIndex: index,
        lastCat: this.lastCat,
        sportCodeId: this.currentSport.sportCodeId,
        currentSportFolder: this.currentSport.drillsDirectory,
        sportCategory: this.sportCategoryBehaviourSubject.value,
      };
    }
    this.currentOpenDrillIndex.next(index);
  }

  setCurrentCatIndex(index: number): void {
    this.currentOpenCatIndex.next(index);
  }

  loadSportCategories(sport: ListedSport): void {
    const { sportCodeId } = sport;
    this.wantedSport = sportCodeId;
    const known = this.recentSportCats.get(sportCodeId);
    const state = known && this.recentDrill.url === location.href ? 'open' : '';
    this.setChildOpen(state);
    this.setSubChildOpen(state);
    if (known) {
      this.publishCategories(sportCodeId, known);
      return;
    }
    this.fetchCategories(sport);
  }

  fetchCategories({ sportCodeId, drillsDirectory }: ListedSport): void {
    const address = categoriesAddress(drillsDirectory);
    const params = { dt: Date.now() };
    this.noteMissing(address, false);
    this.api.getKvText(address, params, { ttl: LONG }).subscribe({
      next: (reply) => {
        const entries = tryReadLenient<SportCategory[]>(reply);
        if (!Array.isArray(entries)) {
          this.noteMissing(address, true);
          return;
        }
        const list = entries.filter(Boolean);
        this.recentSportCats.set(sportCodeId, list);
        if (this.wantedSport === sportCodeId) this.publishCategories(sportCodeId, list);
      },
      error: () => this.noteMissing(address, true),
    });
  }

  private noteMissing(address: string, isMissing: boolean): void {
    const others = this.missingLists.value.filter((one) => one !== address);
    this.missingLists.next(isMissing ? [...others, address] : others);
  }

  private publishCategories(sportCodeId: number, list: SportCategory[]): void {
    this.sportCatsSport = sportCodeId;
    this.sportCategoryBehaviourSubject.next(list);
  }

  /** Emits the category with this folder name as soon as the sport's categories are loaded. */
  getCategory(catFolder: string, sportCodeId: number): Observable<SportCategory | undefined> {
    return this.sportCategoryBehaviourSubject.pipe(
      filter((list) => !!list && this.sportCatsSport === sportCodeId),
      take(1),
      map((list = []) => {
        const index = list.findIndex((category) => category.catFolder === catFolder);
        this.currentOpenCatIndex.next(index);
        return list[index];
      }),
    );
  }

  getCatFromHypenString(
    catFolder: string,
    sportCodeId: number,
  ): Promise<SportCategory | undefined> {
    return firstValueFrom(this.getCategory(catFolder, sportCodeId));
  }

  updateCurrentCatPractices(indexAddress: string): void {
    this.wantedIndex = indexAddress;
    this.noteMissing(indexAddress, false);
    this.api.getKvText(indexAddress, {}, { ttl: LONG }).subscribe({
      next: (reply) => {
        const index = tryReadLenient<CategoryIndex>(reply);
        const isRead = Array.isArray(index?.practices);
        if (!isRead) this.noteMissing(indexAddress, true);
        if (!index || this.wantedIndex !== indexAddress) return;
        const practices = isRead ? index.practices.filter(Boolean) : undefined;
        this.practicesIndex = indexAddress;
        this.sportCategoryPracticesBehaviourSubject.next(practices);
        const categories = this.sportCategoryBehaviourSubject.value;
        if (!practices?.length || !categories) {
          this.reportBrokenCategory(indexAddress);
          return;
        }
        const folder = practices[0].drillCategoryFolder;
        this.setCurrentCatIndex(categories.findIndex(({ catFolder }) => catFolder === folder));
      },
      error: () => this.noteMissing(indexAddress, true),
    });
  }

  reportBrokenCategory(indexAddress: string): void {
    if (this.reportedBroken.includes(indexAddress)) return;
    this.reportedBroken.push(indexAddress);
    void this.feedback.sendFeedback('BROKEN KESTROVA CAT', indexAddress);
  }
}

/** Address of a sport's list of categories. */
export const categoriesAddress = (drillsDirectory: string): string =>
  `drills/${drillsDirectory}/catJSON.js`;
