import { inject, Injector, Service } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { ApiService } from '../core/api.service';
import { HttpQueueService } from '../core/http/http-queue.service';
import type { Values } from '../core/http/query';
import { readJson } from '../core/read-json';
import { SETTINGS } from '../core/settings';
import { UserAccountService } from './user-account.service';
import type { AccountProfile } from './user-details';

/**
 * Signs a pupil in within a class's account, and again in each new session. A new session knows
 * only the class, and whatever was saved then would belong to nobody.
 */
@Service()
export class PupilService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly injector = inject(Injector);
  private readonly requests = inject(HttpQueueService);
  private readonly server = inject(SETTINGS).productionServer;
  private comingBack: Promise<void> | undefined;

  /** Returns false if the phrase is wrong; nothing if the reply can't be read. */
  async enter(userName: string, phrase: string): Promise<boolean | undefined> {
    const reply = await firstValueFrom(this.ask('Login', userName, phrase));
    if (!reply || reply.includes('invalid')) return false;
    const profile = readJson<AccountProfile | null>(reply);
    if (!profile?.userProfileId) return undefined;
    this.requests.hasPupil = true;
    this.requests.sendPupil = () =>
      (this.comingBack ??= this.comeBack(userName, phrase).finally(
        () => (this.comingBack = undefined),
      ));
    this.account.setUserProfile(profile);
    return true;
  }

  private async comeBack(userName: string, known: string): Promise<void> {
    let phrase = known;
    for (;;) {
      const isIn = await this.enter(userName, phrase);
      if (isIn) return;
      if (isIn === undefined) throw new Error('It is not known whether the pupil is there.');
      const { PasswordPromptService } = await import('./password-prompt.service');
      phrase = await this.injector.get(PasswordPromptService).ask(userName);
      if (!phrase) throw new Error('Nothing is sent without the pupil.');
    }
  }

  ask(action: string, userName: string, phrase: string, more?: Values): Observable<string> {
    const path = `${this.server}/drills/UserProfile/${action}.do`;
    // Keyboards of phones add a blank after a word that they have suggested.
    const params = { userName, password: phrase.trim().toLowerCase(), ...more };
    return this.api.getKvText(path, params);
  }
}
