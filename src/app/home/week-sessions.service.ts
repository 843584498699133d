import { inject, Service } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { FolderSportsService } from '../account/folder-sports.service';
import type { FolderSport, SessionOfWeek } from '../account/user-details';
import type { Sport } from '../core/sports/sport-definition';
import type { CardPlan } from '../ui/cards/session-card.component';

export interface WeekSession extends CardPlan {
  sessionTitle: string;
}

/** A sport's sessions of the week, followed by recent ones; undefined until they are loaded. */
@Service()
export class WeekSessionsService {
  private readonly folderSports = inject(FolderSportsService);

  of(sport: Sport): Observable<WeekSession[] | undefined> {
    return this.folderSports.getSOW(sport).pipe(
      map((record) => record as FolderSport | undefined),
      // The first record may belong to another sport.
      map((record) => (record?.sportCodeId === sport.sportCodeId ? sessionsIn(record) : undefined)),
    );
  }
}

function sessionsIn(record: FolderSport | undefined): WeekSession[] | undefined {
  if (!record?.data) return undefined;
  const { sessionsOfWeek = [], recentSessionsOfWeek = [] } = record.data;
  const isSession = ({ sessionTitle }: SessionOfWeek) => !!sessionTitle;
  return [...sessionsOfWeek, ...recentSessionsOfWeek]
    .filter(isSession)
    .map((one) => one as unknown as WeekSession);
}
