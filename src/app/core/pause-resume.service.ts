import { Service } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged } from 'rxjs';

/** What happens when the phone app comes back from the background. */
@Service()
export class PauseResumeService {
  private readonly isRefreshing = new BehaviorSubject(false);
  /** True from a pause until the views are there again. */
  readonly refreshing = this.isRefreshing.pipe(distinctUntilChanged());
}
