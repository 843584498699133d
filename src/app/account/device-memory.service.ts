import { inject, Service } from '@angular/core';
import { ApiService } from '../core/api.service';
import { USER_PAGE } from '../core/http/addresses';
import { type LoginRecord, StorageService } from '../core/storage.service';
import type { UserAccount } from './user-details';

const OWNER = 'owner';

/** What the device remembers outlasts a lost session, but serves one person only. */
@Service()
export class DeviceMemoryService {
  private readonly api = inject(ApiService);
  private readonly storage = inject(StorageService);

  /** Empties it when somebody else than before signs in, and then tells so. */
  async changeHands(userAccountId: number | undefined): Promise<boolean> {
    if (!userAccountId) return false;
    const owner = await this.storage.getItem<number>(OWNER);
    if (owner === userAccountId) return false;
    if (owner) await this.storage.invalidateCache();
    await this.storage.setItem(OWNER, userAccountId);
    return !!owner;
  }

  /** For somebody whose place another one has taken; what is known of that one stays. */
  async forget({ userAccountId, userName }: UserAccount): Promise<void> {
    const [login, owner] = [await this.storage.getLogin(), await this.storage.getItem(OWNER)];
    if (login?.userName === userName) await this.storage.clearLogin();
    if (Number(owner) === Number(userAccountId)) await this.forgetUser();
  }

  /** Drops the copy of the user's record that lets them in where no server answers. */
  forgetUser(): Promise<void> {
    return this.storage.removeItem(this.storage.convertUrl(this.api.getFullUrl(USER_PAGE, 0)));
  }

  /** A device that can't keep the login lets the user in all the same. */
  async keepLogin(login: LoginRecord): Promise<void> {
    await this.storage
      .setLogin(login)
      .catch((error) => console.error('The login is not remembered', error));
  }

  /** A new name or password signs in from now on, also where the login is remembered. */
  async changeLogin(
    userName: string,
    changes: Pick<LoginRecord, 'userName' | 'password'>,
  ): Promise<void> {
    const login = await this.storage.getLogin();
    if (login?.userName !== userName) return;
    await this.storage.clearLogin();
    await this.storage.setLogin({ ...login, ...changes });
  }
}
