/*
 * Decides from two sources, the current address and the socket's connection state, whether to
 * report a lost connection. The latest value of each is kept in a field, because either can change
 * without the other. show() combines them into thinkWeOnline and sets the "offline" class on the
 * root element to match.
 */
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { startWith } from 'rxjs';
import { isDebugDevice } from '../../core/device/debug-build';
import { isNativeApp } from '../../core/device/platform';
import { ToolbarTopComponent } from '../../engagement/toolbar-top/toolbar-top.component';
import { type ReconnectStatus, WebsocketService } from '../../live/websocket.service';
import { injectNavigations } from '../../ui/route-params';

/** Delay in ms before the bar tries to reconnect after the first lost connection. */
const RETRY_DELAY_MS = 3000;

/** The bar above all pages that reports a lost connection and lets the user reconnect. */
@Component({
  selector: 'app-off-line',
  imports: [ToolbarTopComponent, TranslatePipe],
  templateUrl: './off-line.component.html',
  styleUrl: './off-line.component.scss',
})
export class OffLineComponent {
  private readonly socket = inject(WebsocketService);
  protected readonly thinkWeOnline = signal(true);
  protected readonly reconnectStatus = signal<ReconnectStatus | 'Offline'>('Offline');
  protected readonly isDebugFlag = signal(false);
  protected readonly queueLength = toSignal(this.socket.queueLength, { initialValue: 0 });
  private inWebApp = false;
  /** The last known state. It may be known before the first page has opened. */
  private isConnected = true;
  /**
   * Once this is above 0, follow() schedules no further attempt.
   */
  private reconnectCount = 0;

  constructor() {
    // The starting address arrives synchronously, so inWebApp is set before the socket
    // subscription below can call show().
    const addresses = injectNavigations().pipe(startWith(inject(Router).url));
    addresses.subscribe((address) => {
      this.inWebApp = address.startsWith('/app');
      if (this.inWebApp) this.show();
      else this.hideMe();
    });
    this.socket
      .superConnectCheck(undefined, undefined, 'KESTROVA')
      .pipe(takeUntilDestroyed())
      .subscribe((connected) => this.follow(connected));
    void this.checkDebug();
  }

  private async checkDebug(): Promise<void> {
    this.isDebugFlag.set(
      isNativeApp() ? await isDebugDevice() : location.href.includes('localhost'),
    );
  }

  private follow(connected: boolean): void {
    this.isConnected = connected;
    this.reconnectStatus.set(connected ? 'Reconnected' : 'Offline');
    // Needed outside /app as well, where show() leaves thinkWeOnline unchanged.
    if (connected) this.thinkWeOnline.set(true);
    else if (!this.reconnectCount) setTimeout(() => this.tryReconnect(), RETRY_DELAY_MS);
    this.show();
  }

  private show(): void {
    // A connection lost on a page outside /app is only remembered in isConnected, and the bar
    // appears once a page under /app opens.
    if (this.inWebApp) this.thinkWeOnline.set(this.isConnected);
    document.documentElement.classList.toggle('offline', !this.thinkWeOnline());
  }

  protected tryReconnect(): void {
    this.socket.tryReconnect().subscribe((status) => this.reconnectStatus.set(status));
    this.reconnectCount++;
  }

  /**
   * Leaves isConnected alone, so the next navigation under /app brings the bar back if the
   * connection is still lost.
   */
  protected hideMe(): void {
    this.thinkWeOnline.set(true);
  }
}
