import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { combineLatest, map, type Observable, tap } from 'rxjs';
import { ToastService } from '../core/toast.service';
import { LiveConnection, type SocketState } from './live-connection';

/**
 * Marker that this app passes to a check. The check then ignores the socket, unless it is `strict`.
 */
const THIS_APP = 'KESTROVA';

/** Tells callers whether the live server can be used. */
@Service()
export class LiveChecks {
  private readonly connection = inject(LiveConnection);
  private readonly toasts = inject(ToastService);
  private readonly texts = inject(TranslateService);

  /**
   * Emits whether network, server and socket are all available, and again at each change. Reopens a
   * lost connection. With the marker "KESTROVA" and without `strict`, ignores the socket.
   */
  superConnectCheck(
    message?: string,
    header?: string,
    marker?: string,
    strict = false,
  ): Observable<boolean> {
    const socketCounts = marker !== THIS_APP || strict;
    return this.watchAll().pipe(
      map(([network, state, server]) => {
        return network && server && (!socketCounts || state === 'isOpenWs');
      }),
      tap((connected) => {
        if (connected) return;
        this.sayOffline(message, header);
        if (!this.connection.isUnwanted) this.connection.maybeReconnect();
      }),
    );
  }

  offlineConnectCheck(
    message?: string,
    header?: string,
    marker?: string,
  ): Observable<'noNet' | 'superConnected' | SocketState> {
    return this.watchAll().pipe(
      map(([network, state, server]) => {
        if (!network) return 'noNet';
        return server && (marker === THIS_APP || state === 'isOpenWs') ? 'superConnected' : state;
      }),
      tap((answer) => answer !== 'superConnected' && this.sayOffline(message, header)),
    );
  }

  private watchAll(): Observable<[boolean, SocketState, boolean]> {
    const { networkConnected, socketConnected } = this.connection;
    return combineLatest([networkConnected, socketConnected, this.connection.reachServer()]);
  }

  private sayOffline(message?: string, header?: string): void {
    if (!message) return;
    const title = header ?? this.texts.instant('socketErrors.defaultOfflineToastHeader');
    void this.toasts.presentToast(message, title);
  }
}
