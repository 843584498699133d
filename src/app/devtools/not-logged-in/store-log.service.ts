import { inject, Service } from '@angular/core';
import { withoutSecrets } from '../../core/http/addresses';
import { StorageService } from '../../core/storage.service';

/**
 * Writes what the device's store holds to the console, with secrets blanked, and never as errors:
 * those become events of the analytics.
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
