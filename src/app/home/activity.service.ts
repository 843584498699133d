import { inject, Service } from '@angular/core';
import { map, type Observable, of, switchMap } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import type { Sport } from '../core/sports/sport-definition';
import {
  type InteractionNotification,
  notificationsIn,
} from '../item/notification/interaction-notification';
import { ActivityList } from './activity/activity-list';

interface ActivityPage {
  /** When the server prepared the page, in epoch ms. */
  cachedTimestamp?: number;
  notifications?: InteractionNotification[];
}

/** Maximum age of a prepared page, in ms. */
const PREPARED = 900_000;
const LIMIT = 20;

/** Loads the recent activity of all coaches in the current sport, and of the user's own team. */
@Service()
export class ActivityService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);

  readonly general = new ActivityList();
  readonly team = new ActivityList();
  /** Code of the sport whose activity is in `general`; 0 if there is none. */
  generalSport = 0;

  loadGeneral({ sportCodeId }: Sport): void {
    if (!sportCodeId) return;
    if (this.generalSport !== sportCodeId) this.general.clear();
    this.generalSport = sportCodeId;
    this.general.begin((page, last) => this.prepared(sportCodeId, page, last));
  }

  loadTeam({ sportCodeId }: Sport): void {
    if (!sportCodeId) return;
    const { folderSports, user } = this.account.currentUser();
    const sports = folderSports?.map((one) => one.sportCodeId) ?? [sportCodeId];
    const named = Object.fromEntries(sports.map((sport, index) => [`scId[${index}]`, sport]));
    this.team.begin((_page, last) => {
      const before = last && createdOf(last);
      const query = { uaId: user?.userAccountId, limit: LIMIT, ...named, before };
      return this.api
        .getKv<ActivityPage | null>('drills/Interactions/FollowingNotifications.do', query)
        .pipe(map(notificationsIn));
    });
  }

  /**
   * The server prepares the pages of busy sports. If one is missing or old, this requests a new
   * one.
   */
  private prepared(
    sport: number,
    page: number,
    last: InteractionNotification | undefined,
  ): Observable<InteractionNotification[] | undefined> {
    const file = `/cachedNotifications/general_${sport}${page ? `_offset${page}` : ''}.html`;
    return this.api
      .getApiData<ActivityPage>(
        '/drills/jsonImport.jsp',
        { jsonFile: file, d: Date.now() },
        { ttl: -1 },
      )
      .pipe(
        switchMap(({ body }) =>
          (body?.cachedTimestamp ?? 0) > Date.now() - PREPARED
            ? of(notificationsIn(body) ?? [])
            : this.latest(sport, page, last),
        ),
      );
  }

  private latest(
    sport: number,
    page: number,
    last: InteractionNotification | undefined,
  ): Observable<InteractionNotification[] | undefined> {
    const older = page ? { co: page, before: last?.lastInteractionMillis } : {};
    return this.api
      .getKv<ActivityPage | null>('/drills/Interactions/GeneralNotifications.do', {
        'scId[0]': sport,
        ...older,
        limit: LIMIT,
      })
      .pipe(map(notificationsIn));
  }
}

const createdOf = (record: InteractionNotification & { createdMillis?: number | string }) =>
  record.createdMillis ?? record.lastInteractionMillis;
