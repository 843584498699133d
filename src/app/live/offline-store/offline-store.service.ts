import { inject, Injector, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { LokiWorkerAdapterService } from './loki-worker-adapter.service';
import { LokiCollection } from './store-names';

/** Loads the offline store when it is first needed. */
@Service()
export class OfflineStoreService {
  private readonly injector = inject(Injector);
  private adapter: LokiWorkerAdapterService | undefined;

  async load(): Promise<LokiWorkerAdapterService> {
    const { LokiWorkerAdapterService } = await import('./loki-worker-adapter.service');
    this.adapter = this.injector.get(LokiWorkerAdapterService);
    return this.adapter;
  }

  /** Deletes the live connection's calls that were stored for the next start. */
  async forgetCalls(): Promise<void> {
    if (!this.adapter || !(await firstValueFrom(this.adapter.isLoaded))) return;
    await this.adapter.rmColl(true, LokiCollection.PERSISTED_WEB_SOCKETS);
  }
}
