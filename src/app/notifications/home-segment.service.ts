import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

export type HomeSegment = 'activity' | 'myTeam';

/** Which part of the home page a notification leads to; the page follows when it is open. */
@Service()
export class HomeSegmentService {
  private readonly asked = new BehaviorSubject<HomeSegment | undefined>(undefined);
  /** Absent until a segment is asked for. */
  readonly segment = this.asked.asObservable();

  changeSegment(segment: HomeSegment): void {
    this.asked.next(segment);
  }
}
