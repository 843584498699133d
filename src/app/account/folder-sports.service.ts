import { inject, Service } from '@angular/core';
import {
  BehaviorSubject,
  catchError,
  filter,
  firstValueFrom,
  type Observable,
  of,
  take,
} from 'rxjs';
import { ApiService } from '../core/api.service';
import { saysNoRole } from '../core/http/lost-session';
import type { Values } from '../core/http/query';
import { waitForRetry } from '../core/load-when-wanted';
import { SETTINGS } from '../core/settings';
import type { SportDefinition } from '../core/sports/sport-definition';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import type { CachedResponse } from '../core/storage.service';
import { holdsList, stripUnwantedHtml } from './folder-sports';
import type { FolderSport, UserDetails, UserSportInterest } from './user-details';

const PATH = 'drills/iphone/app2010/buildFoldersSports2020.jsp';
const ONE_DAY = {
  ttl: 86_400,
  responseType: 'text',
  isGood: (body: unknown) => typeof body === 'string' && (saysNoRole(body) || holdsList(body)),
} as const;
/** Pause before a failed request is repeated, in ms. It doubles each time. */
const RETRY_DELAY_MS = 10_000;

interface SportList {
  names: string[];
  ids: number[];
  folders: string[];
}

/**
 * Loads the sessions of the week: those of the user's sports into the record, and the latest one of
 * a sport.
 */
@Service()
export class FolderSportsService {
  private readonly api = inject(ApiService);
  private readonly settings = inject(SETTINGS);
  private readonly definitions = inject(SportDefinitionsService);
  private readonly weekSession = new BehaviorSubject<unknown>(undefined);
  readonly sessionOfWeek = this.weekSession.asObservable();
  private lastRequest = {};

  /** Loads the data of the user's sports once the list of all sports has loaded. */
  check(interests: UserSportInterest[], record: () => UserDetails): void {
    this.definitions.didLoad.pipe(filter(Boolean), take(1)).subscribe(() => {
      const sports: SportList = { names: [], ids: [], folders: [] };
      for (const { sportCodeId } of interests) {
        const name = this.definitions.getSportName(sportCodeId);
        if (name === 'Sport') continue;
        const folder = this.definitions.getFolderById(sportCodeId);
        sports.names.push(name);
        sports.ids.push(sportCodeId);
        sports.folders.push(folder === 'Sport' ? name : folder);
      }
      void this.load(sports, record);
    });
  }

  /** Writes the sports' data into the record, without publishing it again. */
  async load(sports: SportList, record: () => UserDetails, cacheFirst = false): Promise<void> {
    const params = query(sports.names.join(), sports.ids.join(), sports.folders.join());
    const request = this.api.getApiData<string>(PATH, params, { ...ONE_DAY, cacheFirst });
    const reply = await firstValueFrom(request).catch((): CachedResponse<string> => ({}));
    const signedOut = saysNoRole(reply.body ?? '');
    const user = record();
    if (reply.body && !signedOut && user.user) {
      user.folderSports = stripUnwantedHtml(reply.body) as FolderSport[];
    }
    if (cacheFirst && (signedOut || isExpired(reply))) await this.load(sports, record);
  }

  /** Shows the cached session of the week at once, and then a fresh one if that has expired. */
  getSOW(sport: Partial<SportDefinition>): Observable<unknown> {
    const { subscriptionSportName, sportCodeId, drillsDirectory } = sport;
    if (!subscriptionSportName || !sportCodeId || !drillsDirectory) {
      console.error('No session of the week without a whole sport', sportCodeId);
    }
    const path = `${this.settings.productionServer}/${PATH}`;
    const params = query(subscriptionSportName, sportCodeId, drillsDirectory);
    // All callers share one stream, so only the latest request counts.
    const request = (this.lastRequest = {});
    const isCurrent = () => this.lastRequest === request;
    const read = (cacheFirst: boolean, delayMs = RETRY_DELAY_MS): void => {
      this.api
        .getApiData<string>(path, params, { ...ONE_DAY, cacheFirst })
        .pipe(catchError(() => of<CachedResponse<string>>({})))
        .subscribe((reply) => {
          if (!isCurrent()) return;
          // After a failure, it is unknown whether the sport has sessions.
          if (!reply.body || saysNoRole(reply.body)) {
            void waitForRetry(delayMs).then(() => isCurrent() && read(cacheFirst, 2 * delayMs));
            return;
          }
          const list = stripUnwantedHtml(reply.body);
          setTimeout(() => this.weekSession.next(Array.isArray(list) ? list[0] : undefined), 500);
          if (cacheFirst && isExpired(reply)) read(false);
        });
    };
    read(true);
    return this.sessionOfWeek;
  }
}

const query = (names = '', ids?: string | number, folders = ''): Values => ({
  sportNames: names,
  sportIds: ids,
  sportDirs: folders,
});

function isExpired({ wasCached, ttl }: CachedResponse): boolean {
  return wasCached === 'cacheFirst' && !!ttl && ttl < Date.now();
}
