import { inject, Service } from '@angular/core';
import { filter, firstValueFrom, type Observable } from 'rxjs';
import { watchAppState } from '../core/device/app-state';
import { isAndroidApp, isIosApp } from '../core/device/platform';
import { WebsocketService } from '../live/websocket.service';
import type { UserDetails } from './user-details';

/** Keeps the live connection open for the signed-in user. */
@Service()
export class UserConnectionService {
  private readonly socket = inject(WebsocketService);
  private resumeTimer: ReturnType<typeof setTimeout> | undefined;

  /**
   * Call this before publishing the record, because its subscribers record actions over the
   * connection.
   */
  async openWebsocket(record: UserDetails): Promise<void> {
    const { userAccountId, uniqueIdentifier } = record.user ?? {};
    if (!userAccountId || !uniqueIdentifier) return;
    this.socket.initSocketWithCredentials(
      { userAccountId, lastClubCode: '', noPushTokens: true, userHash: uniqueIdentifier },
      'corvane',
      undefined,
      'kestrova',
    );
    await firstValueFrom(this.socket.superConnectCheck().pipe(filter(Boolean)));
  }

  /** Checks the connection each time the app comes back to the screen. */
  watch(users: Observable<UserDetails>): void {
    watchAppState({ resume: () => void this.checkConnection(users) });
  }

  private async checkConnection(users: Observable<UserDetails>): Promise<void> {
    clearTimeout(this.resumeTimer);
    const signedIn = users.pipe(
      filter(({ user }) => !!user?.userAccountId && !!user.uniqueIdentifier),
    );
    const record = await firstValueFrom(signedIn);
    clearTimeout(this.resumeTimer);
    this.resumeTimer = setTimeout(async () => {
      const connected = await firstValueFrom(this.socket.superConnectCheck());
      if (!connected) void this.openWebsocket(record);
    }, 1000);
  }

  /** Records the first use of each phone app. */
  setAppLogins(record: UserDetails): void {
    const flag = isAndroidApp() ? 'androidAppLogin' : isIosApp() ? 'iphoneAppLogin' : undefined;
    if (!flag || record.notificationSummary?.[flag]) return;
    record.notificationSummary = { ...record.notificationSummary, [flag]: true };
    this.socket.push({ method: 'recordAction', appId: 'kestrova', category: flag });
  }
}
