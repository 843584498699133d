import { inject, Service } from '@angular/core';
import { filter, firstValueFrom, type Observable } from 'rxjs';
import { watchAppState } from '../core/device/app-state';
import { isAndroidApp, isIosApp } from '../core/device/platform';
import { WebsocketService } from '../live/websocket.service';
import type { UserDetails } from './user-details';

/** Keeps the live connection that of the signed-in user. */
@Service()
export class UserConnectionService {
  private readonly socket = inject(WebsocketService);
  private resumeTimer: ReturnType<typeof setTimeout> | undefined;

  /** Comes before the record is published: what its followers then record needs a connection. */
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

  /** Sees to the connection each time that the app comes back into view. */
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
