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

/** What prompts go by: what the user has done before, and whether they are still there. */
@Service()
export class UserHistory {
  private readonly account = inject(UserAccountService);
  private readonly actions = inject(UserActionService);
  private known: ActionMap = {};
  /** What was shown in this run, here or in another tab. */
  private shown: ActionMap = {};
  private readonly tabs = openChannel('kestrova-shown');

  constructor() {
    this.tabs?.addEventListener('message', ({ data }: MessageEvent<ActionMap>) =>
      Object.assign(this.shown, data),
    );
  }

  /** The user's actions once they are known, and again with each further one. */
  follow(): Observable<ActionMap> {
    return this.actions.getActions().pipe(
      filter(Boolean),
      tap((actions) => (this.known = actions)),
      map(() => this.all()),
    );
  }

  /** The user's actions once they are known. */
  read(): Promise<ActionMap> {
    return firstValueFrom(this.follow());
  }

  /**
   * Records that something was shown. That holds at once: on a bad line the server confirms it late,
   * and the same thing must not come again until then.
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
   * Waits, and on until somebody looks at this tab; false when the user leaves meanwhile, and with them
   * all that was planned. `since` tells when the waiting began, if not now.
   */
  stays(ms: number, since = Date.now()): Promise<boolean> {
    const looks = fromEvent(document, 'visibilitychange').pipe(startWith(undefined));
    const end = timer(Math.max(0, since + ms - Date.now())).pipe(
      switchMap(() => looks),
      filter(() => !document.hidden),
      map(() => !!this.account.currentUser().user),
    );
    return firstValueFrom(end);
  }
}
