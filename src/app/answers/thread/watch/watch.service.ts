import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../../account/user-account.service';
import { ApiService } from '../../../core/api.service';
import { accepted } from '../../../core/http/accepted';
import { SETTINGS } from '../../../core/settings';

/** Has somebody told of new answers to a question, or no longer. */
@Service()
export class WatchService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly server = inject(SETTINGS).productionServer;

  /** Whether the server has taken it. */
  async watch(threadId: number): Promise<boolean> {
    const isTaken = await this.send('Watch', threadId);
    if (isTaken) this.account.pushWatch(threadId);
    return isTaken;
  }

  async stop(threadId: number): Promise<boolean> {
    const isTaken = await this.send('StopWatching', threadId);
    if (isTaken) this.account.popWatch(threadId);
    return isTaken;
  }

  private async send(deed: string, threadId: number): Promise<boolean> {
    const address = `${this.server}/drills/Thread/${deed}.do`;
    const request = this.api.getKvText(address, { dec: 'none', threadId });
    return accepted(await firstValueFrom(request).catch(() => ''));
  }
}
