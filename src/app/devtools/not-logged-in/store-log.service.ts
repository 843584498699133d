import { inject, Service } from '@angular/core';
import { withoutSecrets } from '../../core/http/addresses';
import { StorageService } from '../../core/storage.service';

/**
 * Logs the contents of the device's store without secrets. Doesn't use `console.error`, because
 * errors are sent to the analytics.
 */
@Service()
export class StoreLogService {
  private readonly storage = inject(StorageService);

  async logStoreKeys(): Promise<void> {
    console.log((await this.storage.keysFrom('')).map(withoutSecrets));
  }

  async logStoreEntires(): Promise<void> {
    for (const key of await this.storage.keysFrom('')) await this.logStoreEntry(key);
  }

  async logStoreEntry(key: string): Promise<void> {
    if (!key) return;
    const value = JSON.stringify(await this.storage.getItem(key)) ?? 'nothing';
    console.log(withoutSecrets(key), withoutSecrets(value));
  }
}
