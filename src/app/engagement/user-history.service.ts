import { inject, Service } from '@angular/core';
import { filter, firstValueFrom, map, takeUntil, timer } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { type ActionMap, UserActionService } from '../account/user-action.service';

/** What prompts go by: what the user has done before, and whether they are still there. */
@Service()
export class UserHistory {
  private readonly account = inject(UserAccountService);
  private readonly actions = inject(UserActionService);

  /** The user's actions once they are known; nothing when the user leaves before. */
  read(): Promise<ActionMap | undefined> {
    const known = this.actions
      .getActions()
      .pipe(filter(Boolean), takeUntil(this.account.signingOut));
    return firstValueFrom(known, { defaultValue: undefined });
  }

  /** Waits; false when the user leaves meanwhile, and with them all that was planned. */
  stays(ms: number): Promise<boolean> {
    const end = timer(ms).pipe(
      map(() => true),
      takeUntil(this.account.signingOut),
    );
    return firstValueFrom(end, { defaultValue: false });
  }
}
