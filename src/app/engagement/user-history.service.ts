import { inject, Service } from '@angular/core';
import {
  filter,
  firstValueFrom,
  fromEvent,
  map,
  type Observable,
  startWith,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { type ActionMap, UserActionService } from '../account/user-action.service';
import { openChannel } from '../core/device/tabs';

const timesIn = (actions: ActionMap, name: string): number =>
  Object.hasOwn(actions, name) ? actions[name].action.count : 0;

/** Knows what the user has done and seen before, which decides about prompts. */
@Service()
export class UserHistory {
  private readonly account = inject(UserAccountService);
  private readonly actions = inject(UserActionService);
  private known: ActionMap = {};
  /** Prompts shown since the page was loaded, in this tab or another. */
  private shown: ActionMap = {};
  private readonly tabs = openChannel('kestrova-shown');

  constructor() {
    this.tabs?.addEventListener('message', ({ data }: MessageEvent<ActionMap>) =>
      Object.assign(this.shown, data),
    );
  }

  /** Emits the user's actions once they are loaded, and again after each new one. */
  follow(): Observable<ActionMap> {
    return this.actions.getActions().pipe(
      filter(Boolean),
      tap((actions) => (this.known = actions)),
      map(() => this.all()),
    );
  }

  /** Resolves to the user's actions once they are loaded. */
  read(): Promise<ActionMap> {
    return firstValueFrom(this.follow());
  }

  /**
   * Records that something was shown. It counts at once, because on a slow connection the server
   * confirms it late, and the same prompt could appear again.
   */
  note(name: string): void {
    const count = timesIn(this.all(), name) + 1;
    const entry = { action: { count }, latestDate: Date.now() };
    this.shown[name] = entry;
    this.tabs?.postMessage({ [name]: entry });
    this.actions.recordUserAction(name);
  }

  private all(): ActionMap {
    const isNewer = ([name, { action }]: [string, ActionMap[string]]) =>
      action.count > timesIn(this.known, name);
    return { ...this.known, ...Object.fromEntries(Object.entries(this.shown).filter(isNewer)) };
  }

  /**
   * Waits for this time, and then until the tab is visible. Resolves to false if the user has
   * signed out. `since` is the start of the waiting time if it isn't now.
   */
  waitWhileSignedIn(ms: number, since = Date.now()): Promise<boolean> {
    const visibilityChanges = fromEvent(document, 'visibilitychange').pipe(startWith(undefined));
    const end = timer(Math.max(0, since + ms - Date.now())).pipe(
      switchMap(() => visibilityChanges),
      filter(() => !document.hidden),
      map(() => !!this.account.currentUser().user),
    );
    return firstValueFrom(end);
  }
}
