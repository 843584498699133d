import type { DestroyRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, take } from 'rxjs';
import type { UserActionService } from './user-action.service';

/** Calls `work` if the user has never done this action. */
export function whenNeverDone(
  actions: UserActionService,
  name: string,
  destroyRef: DestroyRef,
  work: () => void,
): void {
  const answer = actions.hasAction(name).pipe(
    filter((entry) => entry !== undefined),
    take(1),
    takeUntilDestroyed(destroyRef),
  );
  answer.subscribe((entry) => {
    if (!entry) work();
  });
}
