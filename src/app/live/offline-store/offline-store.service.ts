import { inject, Injector, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { LokiWorkerAdapterService } from './loki-worker-adapter.service';
import { LokiCollection } from './store-names';

/** The way to the offline store, which is loaded by the first who wants it. */
@Service()
export class OfflineStoreService {
  private readonly injector = inject(Injector);
  private adapter: LokiWorkerAdapterService | undefined;

  async load(): Promise<LokiWorkerAdapterService> {
    const { LokiWorkerAdapterService } = await import('./loki-worker-adapter.service');
    this.adapter = this.injector.get(LokiWorkerAdapterService);
    return this.adapter;
  }

  /** Drops the calls of the live connection that were kept over a restart. */
  async forgetCalls(): Promise<void> {
    if (!this.adapter || !(await firstValueFrom(this.adapter.isLoaded))) return;
    await this.adapter.rmColl(true, LokiCollection.PERSISTED_WEB_SOCKETS);
  }
}
