import { inject, InjectionToken, Injector, Service, type Type } from '@angular/core';
import type { Observable } from 'rxjs';
import type { UserDetails } from '../account/user-details';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { Sport } from '../core/sports/sport-definition';
import type { Tab } from './tabs/tab-list';

/** Loads a section's page, dialog or panel when it is first opened. */
export type PageLoader = () => Promise<Type<unknown>>;

/** Pages of the sections that the frame opens, with the inputs that it sets. */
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
  /** Its own section opens it; the frame only preloads it. */
  planEditor: PageLoader;
  /** A plan on a phone; preloaded like the editor. */
  phonePlan: PageLoader;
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
  /** Inputs `rootPage` and `rootParams`; the latter holds the first page's `voucherAdminArray`. */
  groupToolsHost: PageLoader;
  groupTools: PageLoader;
  /** Input `type`: "normal", or "backToOld" for users who return to the previous version. */
  feedback: PageLoader;
}

/**
 * Services of the sections, with the members that others use: the frame, the "Create" menu, and
 * sections that don't depend on each other.
 */
export interface FrameServices {
  notifications: {
    /** `viewedMillis` is empty for a notification that the user has not read. */
    getNotifications(): Observable<{ viewedMillis?: string | number | null }[] | undefined>;
  };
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
  /**
   * `createPlan` starts a new plan. `createOptions` opens the "Create" menu; `hideAnim` leaves
   * animations out of it.
   */
  create: { createPlan(): Promise<void>; createOptions(hideAnim?: boolean): Promise<void> };
  planner: { newPlan(sport: Sport, isFenk: boolean): void };
  schools: { isFenk(user: UserDetails): boolean };
  /** Resolves to the new drawing's record once it is saved. */
  chalkboard: {
    newChalkboard(sport: Sport, user: UserDetails): Promise<CustomPracticeBean | undefined>;
  };
  animator: { newAnimator(sport: Sport, user: UserDetails): Promise<void> };
  /** Resolves to "uploading" if files are being uploaded. */
  uploads: { open(): Promise<'uploading' | undefined> };
  folders: {
    updateMedia(item: CustomPracticeBean): void;
    /**
     * `known` returns a folder's content as last loaded. `readNow` loads it again, and rejects if
     * the server doesn't answer.
     */
    known(folderId: number): { media?: Partial<CustomPracticeBean>[] };
    readNow(folderId: number, pupilId?: number): Promise<{ media?: Partial<CustomPracticeBean>[] }>;
  };
  search: {
    getSearchCloud(sport: Sport): Observable<SearchTerm[] | undefined>;
    readonly lastSearchSportCodeId: number;
    closeItem(): void;
  };
  recentSearches: {
    readonly viewRecentSearches: Observable<RecentSearch[]>;
    /** Questions for the assistant, from any screen. */
    readonly botInstructions: Subject<BotQuestion>;
  };
  levelUp: { getlevelUp(): void };
}

/** A question for the assistant of the current sport, or of a given one. */
export type BotQuestion = string | { question: string; sport: Sport };

interface Subject<T> extends Observable<T> {
  next(value: T): void;
}

/** A popular search. Its weight sets the size of its text. */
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
 * What the sections offer to the frame; each section declares its own part. If something is
 * missing, the frame hides the buttons that would open it.
 */
export interface FrameSections {
  /** In the order in which they are shown. */
  tabs: readonly Tab[];
  pages: Partial<FramePages>;
  services: { [Name in keyof FrameServices]?: () => Promise<Type<FrameServices[Name]>> };
}

export const FRAME_SECTIONS = new InjectionToken<FrameSections>('frame sections', {
  factory: () => ({ tabs: [], pages: {}, services: {} }),
});

/** Provides the services of the sections, each loaded on first use. */
@Service()
export class SectionServices {
  private readonly services = inject(FRAME_SECTIONS).services;
  private readonly injector = inject(Injector);

  /** Resolves to nothing if the section doesn't exist. */
  async get<Name extends keyof FrameServices>(
    name: Name,
  ): Promise<FrameServices[Name] | undefined> {
    const service = await this.services[name]?.();
    return service && this.injector.get<FrameServices[Name]>(service);
  }
}
