import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

export type HomeSegment = 'activity' | 'myTeam';

/** The part of the home page that a notification leads to. The open page switches to it. */
@Service()
export class HomeSegmentService {
  private readonly asked = new BehaviorSubject<HomeSegment | undefined>(undefined);
  /** Absent until a notification has named one. */
  readonly segment = this.asked.asObservable();

  changeSegment(segment: HomeSegment): void {
    this.asked.next(segment);
  }
}
