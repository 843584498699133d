import { Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

export type HomeSegment = 'activity' | 'myTeam';

/**
 * The part of the home page that a notification leads to. The home page switches to it, and then
 * forgets it.
 */
@Service()
export class HomeSegmentService {
  private readonly asked = new BehaviorSubject<HomeSegment | undefined>(undefined);
  readonly segment = this.asked.asObservable();

  changeSegment(segment: HomeSegment | undefined): void {
    this.asked.next(segment);
  }
}
