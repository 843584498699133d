import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { AnalyticsService } from '../../core/analytics.service';
import { QueryParametersService } from '../../core/query-parameters.service';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { UserAccountService } from '../user-account.service';
import { UserActionService } from '../user-action.service';
import { SportChangesService } from './sport-changes.service';
import { adding, type SportInterestChange } from './sport-interest-change';

/** Changes the user's sports on the server, and asks a user without any to choose some. */
@Service()
export class SportInterestsService {
  private readonly changes = inject(SportChangesService);
  private readonly account = inject(UserAccountService);
  private readonly actions = inject(UserActionService);
  private readonly analytics = inject(AnalyticsService);
  private readonly definitions = inject(SportDefinitionsService);
  private readonly launch = inject(QueryParametersService);
  private readonly overlays = inject(OverlayService);
  private readonly nav = inject(NavController);

  async addSport(definition: SportDefinition, forward?: string): Promise<void> {
    void this.recordFirstChoice(definition.sportName);
    await this.changes.change(adding(definition.sportCodeId));
    if (forward) void this.nav.navigateForward(forward);
  }

  private async recordFirstChoice(sportName: string): Promise<void> {
    const isFirst = await this.actions.recordOnce('firstSportSelection');
    if (isFirst) this.analytics.setCustomDimension(6, sportName);
  }

  /**
   * Opens the editor of the user's sports. With `force`, first tries to add the sport that is named
   * in the address that opened the app; if there is none, the editor stays open until a sport is
   * chosen.
   */
  async selectSports(force = false): Promise<void> {
    if (force && (await this.addLaunchSport())) return;
    if (!this.account.currentUser().user?.userAccountId) {
      console.log('Cannot change sports without user');
      return;
    }
    const { EditMySportsComponent } = await import('./edit-my-sports.component');
    await this.overlays.open({
      component: EditMySportsComponent,
      componentProps: { fromNoSport: true },
      cssClass: 'editMySportsModal',
      backdropDismiss: !force,
    });
  }

  private async addLaunchSport(): Promise<boolean> {
    const launched = (name: string) => {
      const found = this.launch.openQueryParams?.find((parameter) => parameter.name === name);
      return found?.value === undefined ? undefined : decode(String(found.value));
    };
    for (const read of [launched, (name: string) => this.getParameterByName(name)]) {
      const sportName = read('fromSport');
      if (!sportName) continue;
      await firstValueFrom(this.definitions.didLoad.pipe(filter(Boolean)));
      const definition = this.definitions.getSportDefByName(sportName);
      if (!definition) continue;
      // If that fails, the user has seen the error and chooses a sport in the editor.
      return this.addSport(definition, read('forwardDrill') || undefined).then(
        () => true,
        () => false,
      );
    }
    return false;
  }

  setSportInterests(list: SportInterestChange[]): Promise<void> {
    return this.changes.changeAll(list);
  }
  addSportInterests(list: SportInterestChange[]): Promise<void> {
    return this.setSportInterests(list);
  }
  deleteSportInterest(list: SportInterestChange[]): Promise<void> {
    return this.setSportInterests(list);
  }

  /**
   * Returns the decoded value of a query parameter: "" if it is empty, undefined if it is missing.
   */
  getParameterByName(name: string, address = location.href): string | undefined {
    const pattern = new RegExp(`[?&]${name.replace(/[[\]]/g, '\\$&')}(=([^&#]*)|&|#|$)`);
    const found = pattern.exec(address);
    return found ? decode((found[2] ?? '').replaceAll('+', ' ')) : undefined;
  }
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
