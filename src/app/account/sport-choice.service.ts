import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { pause } from '../core/pause';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { SportService } from '../core/sports/sport.service';
import type { UserDetails } from './user-details';

/** Makes a sport current on the user's behalf, and leaves the pages of the former one. */
@Service()
export class SportChoiceService {
  private readonly definitions = inject(SportDefinitionsService);
  private readonly sports = inject(SportService);
  private readonly nav = inject(NavController);

  /** An id below 0 chooses the user's last or first sport. */
  async choose(sportCodeId: number, reroute: boolean, record: () => UserDetails): Promise<void> {
    const address = location.href;
    const depth = address.slice(Math.max(0, address.indexOf('/app/') + 1)).split('/').length - 1;
    const currentId = async () => (await firstValueFrom(this.sports.currentSport)).sportCodeId;
    let id = sportCodeId;
    if (id < 0) {
      const before = await currentId();
      await waitForUser(record);
      // Meanwhile an address may have named another sport: nobody has to choose any more.
      if ((await currentId()) !== before) return;
      const { user, usi } = record();
      const last = Number(user?.lastSportId);
      if (last > 0 && address.includes('/app/') && depth > 3) return;
      id = last > 0 ? last : (usi?.userSportInterests?.[0]?.sportCodeId ?? 0);
    }
    if ((await currentId()) === id) return;
    const name = this.definitions.getSportName(id);
    if (reroute && depth > 2 && name !== 'Sport') this.leaveOldSport(address, name);
    this.sports.nextCurrentSport(id);
    const home = document.querySelector<HTMLElement & { popToRoot?: () => void }>('.newsfeedNav');
    home?.popToRoot?.();
  }

  private leaveOldSport(address: string, name: string): void {
    if (address.includes('app/drills/')) void this.nav.navigateForward(`/app/drills/${name}`);
    else if (address.includes('/sessionPlans/')) void this.nav.navigateForward('/app/plans');
    else if (address.includes('app/answers/')) void this.nav.navigateForward('/app/answers');
  }
}

async function waitForUser(record: () => UserDetails): Promise<void> {
  for (let tries = 0; tries < 100 && !record().user; tries++) {
    await pause(100);
  }
}
