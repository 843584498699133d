import { inject, Injector, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { USER_PAGE } from '../core/http/addresses';
import { HttpQueueService } from '../core/http/http-queue.service';
import { refusesLogin } from '../core/http/lost-session';
import { SESSION_TIMEOUT_MS } from '../core/http/timeout';
import { JsonParserService } from '../core/json-parser.service';
import { hasOlderSiteCookie } from './older-site-cookie';
import type { UserAccount, UserDetails } from './user-details';
import { keepPassword, parseUserRecord, uniqueBy } from './user-record';

interface Login {
  userName: string;
  password: string;
}

export interface Relogin {
  /** Missing if the server refused the password. */
  record?: UserDetails;
}

/** Gets the current user a new session, with the known password or one that they type. */
@Service()
export class ReloginService {
  private readonly api = inject(ApiService);
  private readonly queue = inject(HttpQueueService);
  private readonly injector = inject(Injector);
  private readonly json = inject(JsonParserService);

  /**
   * Resolves to nothing if there is no password, or no answer from the server. Asks again after a
   * wrong password; `wasRefused` says that the last one was wrong.
   */
  async signIn(
    user: UserAccount | undefined,
    typed: Partial<Login>,
    requirePassword: boolean,
    wasRefused = false,
  ): Promise<Relogin | undefined> {
    const login = await this.findLogin(user, typed, requirePassword, wasRefused);
    if (!login) {
      console.log('No re-login without a password');
      this.queue.abandonRelogin();
      return undefined;
    }
    const { userName, password } = login;
    const forwardPage = `/${USER_PAGE}?t=${Date.now()}`;
    const params = { userName, password, forwardPage, rememberMe: hasOlderSiteCookie() };
    // Read as text, to distinguish a refusal from the login page of a public network.
    const request = this.api.getApiData<string>('/Login.do', params, {
      isRefresh: true,
      isGood: () => true,
      noCache: true,
      timeoutMs: SESSION_TIMEOUT_MS,
      responseType: 'text',
    });
    const { body = '' } = await firstValueFrom(request);
    const record = this.tidy(parseUserRecord(body), password);
    if (record?.user) return { record };
    const isRefused = refusesLogin(body);
    if (isRefused && requirePassword && !typed.password)
      return this.signIn(user, typed, requirePassword, true);
    // Reject the requests that wait for a new session.
    this.queue.abandonRelogin();
    // A server that failed or can't be reached hasn't refused the password, so the user stays
    // signed in.
    return isRefused ? {} : undefined;
  }

  private tidy(record: UserDetails | undefined, password: string): UserDetails | undefined {
    if (!record?.user) return record;
    keepPassword(record, password);
    record.user.superAdmin ??= false;
    const interests = this.json.strictAll(record.usi?.userSportInterests);
    if (interests) {
      record.usi = { userSportInterests: uniqueBy(interests, (entry) => entry.sportCodeId) };
    }
    return record;
  }

  private async findLogin(
    user: UserAccount | undefined,
    { userName, password }: Partial<Login>,
    requirePassword: boolean,
    wasRefused: boolean,
  ): Promise<Login | undefined> {
    if (userName && password) return { userName, password };
    if (!user) return undefined;
    // A user who closes the question without an answer stays signed in, and is asked again later.
    const { userName: name } = user;
    const known = requirePassword
      ? await this.askPassword(name, wasRefused)
      : String(user.password ?? '');
    return known.trim() ? { userName: name, password: known } : undefined;
  }

  private async askPassword(userName: string, wasRefused: boolean): Promise<string> {
    this.queue.setAskingPassword(true);
    try {
      const { PasswordPromptService } = await import('./password-prompt.service');
      return await this.injector.get(PasswordPromptService).ask(userName, wasRefused);
    } finally {
      this.queue.setAskingPassword(false);
    }
  }
}
