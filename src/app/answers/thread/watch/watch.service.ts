/*
 * Asks the server to start or stop watching a thread, and changes the local account only after
 * sendAndConfirm() has resolved. If it rejects, the account stays as it was and the caller gets
 * the error.
 */
import { inject, Service } from '@angular/core';
import { SignInService } from '../../../account/sign-in.service';
import { UserAccountService } from '../../../account/user-account.service';
import { ApiService } from '../../../core/api.service';
import { sendAndConfirm } from '../../../core/http/send-and-confirm';
import { SETTINGS } from '../../../core/settings';

/** Starts and stops notifications of new answers to a question. */
@Service()
export class WatchService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly signIn = inject(SignInService);
  private readonly server = inject(SETTINGS).productionServer;

  /** Rejects unless the server has confirmed it. */
  async watch(threadId: number): Promise<void> {
    await this.send('Watch', threadId, true);
    this.account.pushWatch(threadId);
  }

  async stop(threadId: number): Promise<void> {
    await this.send('StopWatching', threadId, false);
    this.account.popWatch(threadId);
  }

  private async send(action: string, threadId: number, wanted: boolean): Promise<void> {
    const address = `${this.server}/drills/Thread/${action}.do`;
    const request = this.api.getKvText(address, { dec: 'none', threadId });
    // Success means that the list matches the wanted state: after stopping, the thread must be
    // absent.
    const find = async () => (await this.isWatched(threadId)) === wanted;
    await sendAndConfirm(request, { read: () => true, find });
  }

  private async isWatched(threadId: number): Promise<boolean> {
    const { watchedThreads } = await this.signIn.readFromServer();
    // Without this error, a missing list would look like an absent thread and confirm a stop that
    // may not have happened.
    if (!watchedThreads) throw new Error('The record holds no list.');
    // Ids are converted first, so that "7" in the record matches 7.
    return watchedThreads.some((id) => Number(id) === threadId);
  }
}
