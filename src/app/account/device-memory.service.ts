import { inject, Service } from '@angular/core';
import { ApiService } from '../core/api.service';
import { USER_PAGE } from '../core/http/addresses';
import { readJson } from '../core/read-json';
import {
  type CachedResponse,
  type LoginRecord,
  OWNER,
  StorageService,
} from '../core/storage.service';
import type { UserAccount, UserDetails } from './user-details';

/** The data on this device. It stays after a lost session, but belongs to one user only. */
@Service()
export class DeviceMemoryService {
  private readonly api = inject(ApiService);
  private readonly storage = inject(StorageService);

  /** Deletes the data if another user than before signs in; returns whether it did. */
  async changeHands(userAccountId: number | undefined): Promise<boolean> {
    return !!userAccountId && this.storage.changeHands(userAccountId);
  }

  /** Deletes a former user's data from this device, but not what belongs to the next user. */
  async forget({ userAccountId, userName }: UserAccount): Promise<void> {
    const [login, owner] = [await this.storage.getLogin(), await this.storage.getItem(OWNER)];
    if (login?.userName === userName) await this.storage.clearLogin();
    if (Number(owner) === Number(userAccountId)) await this.forgetUser();
  }

  /** Deletes the copy of the user's record, which lets them in while the server doesn't answer. */
  forgetUser(): Promise<void> {
    return this.storage.removeItem(this.copy);
  }

  /** Key of the copy of the user's record. */
  private get copy(): string {
    return this.storage.convertUrl(this.api.getFullUrl(USER_PAGE, 0));
  }

  /**
   * Writes the chosen sport into that copy. The server knows it, too, but the next start may not
   * reach it.
   */
  async noteSport(lastSportId: number): Promise<void> {
    await this.storage.updateItem<CachedResponse<string> | undefined>(this.copy, (copy) => {
      const record = readJson<UserDetails>(copy?.body ?? '');
      if (!record?.user) return copy;
      Object.assign(record.user, { lastSportId });
      return { ...copy, body: JSON.stringify(record) };
    });
  }

  /** Stores the login. If the device can't, that is only logged, and the user gets in anyway. */
  async keepLogin(login: LoginRecord): Promise<void> {
    await this.storage
      .setLogin(login)
      .catch((error) => console.error('The login is not remembered', error));
  }

  /** Writes a new name or password into the remembered login. */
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
