import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, map, merge, type Observable, share } from 'rxjs';
import { ApiService } from '../core/api.service';
import { DateUtilsService } from '../core/date-utils.service';
import { tryReadLenient } from '../core/lenient-reader';
import { fitsTyping } from '../core/search-words';
import { SETTINGS } from '../core/settings';
import type { SportDefinition } from '../core/sports/sport-definition';
import { FoldersService } from '../folders/folders.service';
import type { FolderPlan } from '../folders/session-folder';
import type { PublishedPlan } from './published-plan';

/** Delay between the reply and the display of the list, in ms. */
const SETTLE = 500;

type ListedSport = Pick<SportDefinition, 'sportCodeId' | 'drillsDirectory'>;

/** The library of published plans, one sport at a time. */
@Service()
export class SessionHomeService {
  private readonly api = inject(ApiService);
  private readonly dates = inject(DateUtilsService);
  private readonly mainServer = inject(SETTINGS).mainServer;

  private readonly list = new BehaviorSubject<PublishedPlan[] | undefined>(undefined);
  private readonly loaded = new BehaviorSubject(false);
  private readonly failed = new BehaviorSubject(false);
  /** Whether the last request for a list failed. */
  readonly hasFailed = this.failed.asObservable();
  private currentSport: ListedSport | undefined;
  private lastReply = '';
  /** Emits a listed plan after it was changed. */
  readonly changedPlan = inject(FoldersService).changedPlans.pipe(
    map((plan) => this.replace(plan)),
    filter((plan) => !!plan),
    share(),
  );

  constructor() {
    this.changedPlan.subscribe();
  }

  private replace(changes: FolderPlan): PublishedPlan | undefined {
    const list = this.list.value ?? [];
    const index = list.findIndex((one) => one.sessionEntityId === Number(changes.sessionEntityId));
    if (index < 0) return undefined;
    // Don't emit the list again: the page has it in another order and applies the change itself.
    return (list[index] = { ...list[index], ...changes });
  }

  /** Requests a sport's plans. Until they arrive, the stream keeps the sport's previous list. */
  getPlansList(sport: ListedSport): Observable<PublishedPlan[] | undefined> {
    if (sport.sportCodeId !== this.currentSport?.sportCodeId) {
      this.loaded.next(false);
      this.list.next(undefined);
    }
    this.currentSport = sport;
    this.failed.next(false);
    const address = `${this.mainServer}/drills/MyStuff/PurchasableSessionsAndFolders.do`;
    const query = { forward: 'json', scId: sport.sportCodeId };
    this.api.getKvText(address, query).subscribe({
      next: (reply) => this.take(sport, reply),
      error: () => this.take(sport),
    });
    return this.list.asObservable();
  }

  /** Takes the reply unless the user has chosen another sport since. */
  private take(sport: ListedSport, reply = ''): void {
    if (sport !== this.currentSport) return;
    if (this.loaded.value && reply === this.lastReply) return;
    const { sessions } = tryReadLenient<{ sessions?: PublishedPlan[] }>(reply) ?? {};
    if (!Array.isArray(sessions)) {
      // If a list has loaded before, keep showing it.
      this.failed.next(!this.loaded.value);
      return;
    }
    this.lastReply = reply;
    for (const plan of sessions) {
      plan.modifiedDateMillis = this.dates.convertStringDate(plan.publishedDate);
    }
    setTimeout(() => {
      if (sport !== this.currentSport) return;
      this.list.next(sessions);
      this.loaded.next(true);
    }, SETTLE);
  }

  /**
   * Resolves to the listed plan with this address, once the sport's list has loaded; to undefined
   * if that fails.
   */
  async getPlanFromFileName(fileName: string): Promise<PublishedPlan | undefined> {
    const folder = this.currentSport?.drillsDirectory;
    if (!folder || !fileName.includes(folder)) throw new Error('wrong sport');
    await firstValueFrom(merge(this.loaded, this.failed).pipe(filter(Boolean)));
    return this.list.value?.find(({ publishedSessionUrl }) =>
      publishedSessionUrl?.includes(fileName),
    );
  }

  /** Returns the listed plans whose title or texts contain the typed text, or all of its words. */
  filterArray(term: string): PublishedPlan[] {
    return (this.list.value ?? []).filter(({ publicTitle, shortStory, longStory }) => {
      const text = [publicTitle, shortStory, longStory].join(' ').replace(/<[^<>]*>/g, ' ');
      return fitsTyping(text, term);
    });
  }
}
