import { inject, InjectionToken, Injector, Service, type Type } from '@angular/core';
import type { Observable } from 'rxjs';
import type { UserDetails } from '../account/user-details';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { Sport } from '../core/sports/sport-definition';
import type { Tab } from './tabs/tab-list';

/** Loads a section's page, dialog or panel when it is first opened. */
export type PageLoader = () => Promise<Type<unknown>>;

/** What the frame opens of the sections above it, with the inputs that it gives. */
export interface FramePages {
  changeSport: PageLoader;
  /** The chooser of pupils in shared school accounts. */
  studentProfiles: PageLoader;
  /** Opened by the bell, inside the side menu. */
  notifications: PageLoader;
  /** Inside the right-hand menu. */
  clipboard: PageLoader;
  /** Inside the right-hand menu; without it the search tab opens. */
  search: PageLoader;
  /** A list: inputs `user` and `inPop`, output `recentChanges`. */
  recentPlans: PageLoader;
  /** Its own section opens it; the frame has it loaded ahead. */
  planEditor: PageLoader;
  /** The chat: inputs `sport`, `currentUser`, `botQuestion`. */
  assistant: PageLoader;
  /** A popover: input `sport`; closes with "go". */
  assistantIntro: PageLoader;
  /** The signed-in user's profile: input `fromSettings`. */
  ownProfile: PageLoader;
  /** The account settings of wide windows: inputs `user`, `rootPage`, `rootParams`. */
  accountDesktop: PageLoader;
  accountDetails: PageLoader;
  /** The account settings of phones: input `user`. */
  accountMobile: PageLoader;
  /** Inputs `rootPage` and `rootParams`, of which the first page gets `voucherAdminArray`. */
  groupToolsHost: PageLoader;
  groupTools: PageLoader;
  /** Input `type`: "normal", or "backToOld" for those who leave for the previous version. */
  feedback: PageLoader;
}

/** The services of the sections above, as far as the frame and the menu of all that can be made use them. */
export interface FrameServices {
  notifications: { getNotifications(): Observable<unknown[] | undefined> };
  drills: {
    setCurrentCatIndex(index: number): void;
    setChildOpen(value: '', reason?: string): void;
  };
  newsfeed: { getDrillInteraction(): Observable<DrillInteraction | undefined> };
  clipboard: {
    refresh(): void;
    getClipboard(): Observable<{ sessionPractices?: { deleted?: boolean }[] } | undefined>;
  };
  recentPlans: { loadPlans(): void };
  /** Begins a plan, or offers all that can be made, an animation unless `hideAnim` is set. */
  create: { createPlan(): Promise<void>; createOptions(hideAnim?: boolean): Promise<void> };
  planner: { newPlan(sport: Sport, isFenk: boolean): void };
  schools: { isFenk(user: UserDetails): boolean };
  /** The new drawing's record once it was saved. */
  chalkboard: {
    newChalkboard(sport: Sport, user: UserDetails): Promise<CustomPracticeBean | undefined>;
  };
  animator: { newAnimator(sport: Sport, user: UserDetails): Promise<void> };
  /** "uploading" when files are on their way. */
  uploads: { open(): Promise<'uploading' | undefined> };
  folders: {
    updateMedia(item: CustomPracticeBean): void;
    /** What is in a folder as far as it has been read, and what is there now; fails without an answer. */
    known(folderId: number): { media?: Partial<CustomPracticeBean>[] };
    readNow(folderId: number, pupilId?: number): Promise<{ media?: Partial<CustomPracticeBean>[] }>;
  };
  search: {
    getSearchCloud(sport: Sport): Observable<SearchTerm[] | undefined>;
    readonly lastSearchSportCodeId: number;
  };
  recentSearches: {
    readonly viewRecentSearches: Observable<RecentSearch[]>;
    /** Questions that any screen hands to the assistant. */
    readonly botInstructions: Subject<BotQuestion>;
  };
  levelUp: { getlevelUp(): void };
}

/** A question for the assistant of the current sport, or of the one that it is about. */
export type BotQuestion = string | { question: string; sport: Sport };

interface Subject<T> extends Observable<T> {
  next(value: T): void;
}

/** A popular search; the weight gives the size of its text. */
export interface SearchTerm {
  searchQuery: string;
  weight: number;
}

export interface RecentSearch {
  query: string;
  resultsCount: number;
}

export interface DrillInteraction {
  userAccountId: number;
  sportCodeId: number;
  contentId: number;
  contentType: string;
}

/**
 * Each section declares its own. What is missing is not offered: the frame leaves out the buttons that
 * would open it.
 */
export interface FrameSections {
  /** In the order in which they are offered. */
  tabs: readonly Tab[];
  pages: Partial<FramePages>;
  services: { [Name in keyof FrameServices]?: () => Promise<Type<FrameServices[Name]>> };
}

export const FRAME_SECTIONS = new InjectionToken<FrameSections>('frame sections', {
  factory: () => ({ tabs: [], pages: {}, services: {} }),
});

/** Hands out the services of the sections above the frame, each loaded with its first use. */
@Service()
export class SectionServices {
  private readonly services = inject(FRAME_SECTIONS).services;
  private readonly injector = inject(Injector);

  /** Absent while the section does not exist. */
  async get<Name extends keyof FrameServices>(
    name: Name,
  ): Promise<FrameServices[Name] | undefined> {
    const service = await this.services[name]?.();
    return service && this.injector.get<FrameServices[Name]>(service);
  }
}
