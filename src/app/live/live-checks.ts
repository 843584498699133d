import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { combineLatest, map, type Observable, tap } from 'rxjs';
import { ToastService } from '../core/toast.service';
import { LiveConnection, type SocketState } from './live-connection';

/** The marker by which this app asks for a check: without `strict` the socket then does not count. */
const THIS_APP = 'KESTROVA';

/** The checks that callers wait on before they ask something of the live server. */
@Service()
export class LiveChecks {
  private readonly connection = inject(LiveConnection);
  private readonly toasts = inject(ToastService);
  private readonly texts = inject(TranslateService);

  /**
   * Whether network, server and socket are all up, told again whenever one of them changes; a
   * connection found missing is opened again. With the marker "KESTROVA" and not `strict`, the
   * socket does not count.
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
