import { inject, Service } from '@angular/core';
import { combineLatest, map, type Observable } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import { SETTINGS } from '../core/settings';
import { levelUpTasks, type LevelUpTask } from './level-up-tasks';
import { injectStores } from './store-links';

/** Lists which of the app's main features the user has already tried. */
@Service()
export class LevelUpService {
  private readonly account = inject(UserAccountService);
  private readonly actions = inject(UserActionService);
  private readonly pictures = `${inject(SETTINGS).publicSite}/kv2020/tutorials/`;
  private readonly hasStore = injectStores().length > 0;

  /**
   * Emits again after each recorded action and each change of user or sport. Emits undefined until
   * the user's actions are loaded.
   */
  private readonly levelUp = combineLatest([
    this.actions.userActionsReady,
    this.account.loggedInUser,
    this.account.sportService.currentSport,
  ]).pipe(
    map(([actions, user, sport]) => {
      const tasks = actions && levelUpTasks(actions, user, sport, this.pictures);
      // Without a store, nobody can get the phone app.
      return tasks?.filter(({ link }) => this.hasStore || link !== 'app');
    }),
  );

  getlevelUp(): Observable<LevelUpTask[] | undefined> {
    this.actions.fetchActions();
    return this.levelUp;
  }
}
