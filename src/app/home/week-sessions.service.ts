import { inject, Service } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { map, type Observable, skip, startWith, switchMap } from 'rxjs';
import { FolderSportsService } from '../account/folder-sports.service';
import type { FolderSport, SessionOfWeek } from '../account/user-details';
import { ClockService } from '../core/clock.service';
import type { Sport } from '../core/sports/sport-definition';
import type { CardPlan } from '../ui/cards/session-card.component';

export interface WeekSession extends CardPlan {
  sessionTitle: string;
}

/**
 * A sport's sessions of the week, followed by recent ones; undefined while they load, and empty if
 * there are none.
 */
@Service()
export class WeekSessionsService {
  private readonly folderSports = inject(FolderSportsService);
  private readonly newDays = toObservable(inject(ClockService).today).pipe(skip(1));

  /** Emits again on each new day. */
  of(sport: Sport): Observable<WeekSession[] | undefined> {
    return this.newDays.pipe(
      startWith(undefined),
      switchMap(() => this.read(sport)),
    );
  }

  private read(sport: Sport): Observable<WeekSession[] | undefined> {
    return this.folderSports.getSOW(sport).pipe(
      map((record) => record as FolderSport | undefined),
      map((record, index) => {
        if (record && record.sportCodeId === sport.sportCodeId) return sessionsIn(record);
        // The first record was there before the request, and may belong to another sport.
        return index ? [] : undefined;
      }),
    );
  }
}

function sessionsIn({ data }: FolderSport): WeekSession[] {
  const { sessionsOfWeek = [], recentSessionsOfWeek = [] } = data ?? {};
  const isSession = ({ sessionTitle }: SessionOfWeek) => !!sessionTitle;
  return [...sessionsOfWeek, ...recentSessionsOfWeek]
    .filter(isSession)
    .map((one) => one as unknown as WeekSession);
}
