import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { JsonParserService } from '../core/json-parser.service';
import { type NamedSport, SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { SportService } from '../core/sports/sport.service';
import { sleep } from '../core/timing';
import { detailStack } from '../ui/detail-stack';
import { DeviceMemoryService } from './device-memory.service';
import { UserAccountService } from './user-account.service';
import type { UserSportInterest } from './user-details';
import { sportToBeginWith, uniqueBy } from './user-record';

const SUPPORT = 4278;

/** Makes a sport current for the user, and leaves the pages of the former one. */
@Service()
export class SportChoiceService {
  private readonly account = inject(UserAccountService);
  private readonly json = inject(JsonParserService);
  private readonly definitions = inject(SportDefinitionsService);
  private readonly sports = inject(SportService);
  private readonly memory = inject(DeviceMemoryService);
  private readonly nav = inject(NavController);

  /** An id below 0 selects the user's last sport, or else their first. */
  async setSport(sportCodeId: number, reroute = false): Promise<void> {
    // Support for the app is filed as a sport, but must not become the current one.
    if (sportCodeId === SUPPORT) return;
    const address = location.href;
    const depth = address.slice(Math.max(0, address.indexOf('/app/') + 1)).split('/').length - 1;
    const currentId = async () => (await firstValueFrom(this.sports.currentSport)).sportCodeId;
    let id = sportCodeId;
    if (id < 0) {
      const before = await currentId();
      await this.waitForUser();
      // The address of a page may have set another sport meanwhile, and that one stays.
      if ((await currentId()) !== before) return;
      const record = this.account.currentUser();
      const hasLast = Number(record.user?.lastSportId) > 0;
      if (hasLast && address.includes('/app/') && depth > 3) return;
      id = sportToBeginWith(record);
    }
    if ((await currentId()) === id) return;
    const name = this.definitions.getSportName(id);
    if (reroute && depth > 2 && name !== 'Sport') this.leaveOldSport(address, name);
    this.sports.nextCurrentSport(id);
    if (id) void this.noteOwn(id);
    void detailStack('newsfeedNav')?.popToRoot();
  }

  /** Remembers the sport for the next start, but not one that the user only visits. */
  private async noteOwn(id: number): Promise<void> {
    await this.waitForUser();
    const own = this.account.currentUser().usi?.userSportInterests ?? [];
    if (!own.length || own.some(({ sportCodeId }) => Number(sportCodeId) === id))
      await this.memory.noteSport(id);
  }

  private leaveOldSport(address: string, name: string): void {
    if (address.includes('app/drills/')) void this.nav.navigateForward(`/app/drills/${name}`);
    else if (address.includes('/sessionPlans/')) void this.nav.navigateForward('/app/plans');
    else if (address.includes('app/answers/')) void this.nav.navigateForward('/app/answers');
  }

  private async waitForUser(): Promise<void> {
    for (let tries = 0; tries < 100 && !this.account.currentUser().user; tries++) {
      await sleep(100);
    }
  }

  /** Makes the sport of a link or notification current; ignores an unknown one. */
  async setNamedSport(named: NamedSport): Promise<void> {
    const sport = await this.definitions.findSport(named);
    if (sport) await this.setSport(sport.sportCodeId);
  }

  /**
   * Stores the changed list of the user's sports. If only one is left, it becomes current; if the
   * current one was removed, the next one does.
   */
  nextCurrentUserSportInterests(list: UserSportInterest[]): void {
    const interests = uniqueBy(this.json.strictAll(list), (entry) => entry.sportCodeId);
    const before = this.account.currentUser().usi?.userSportInterests ?? [];
    this.account.setSportInterests(interests);
    void firstValueFrom(this.sports.currentSport).then(({ sportCodeId }) => {
      const has = (sports: UserSportInterest[]) =>
        sports.some((sport) => Number(sport.sportCodeId) === sportCodeId);
      const isRemoved = has(before) && !has(interests);
      if (interests.length === 1 || (interests.length && isRemoved))
        void this.setSport(sportToBeginWith(this.account.currentUser()));
    });
  }
}
