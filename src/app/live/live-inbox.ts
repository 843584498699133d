import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { ConflictWithRecoveryService } from '../core/conflict-with-recovery.service';
import { ToastService } from '../core/toast.service';
import { errorKind, type IncomingMessage, isCloser, isPing, readFrame } from './incoming';
import { LiveCalls } from './live-calls';
import { LiveConnection } from './live-connection';
import { LiveIdentity } from './live-identity';
import { LiveRecords } from './live-records';

/** Passes the server's messages on to the connection, the waiting calls and the sections. */
@Service()
export class LiveInbox {
  private readonly identity = inject(LiveIdentity);
  private readonly connection = inject(LiveConnection);
  private readonly calls = inject(LiveCalls);
  private readonly records = inject(LiveRecords);
  private readonly conflicts = inject(ConflictWithRecoveryService);
  private readonly toasts = inject(ToastService);
  private readonly texts = inject(TranslateService);

  constructor() {
    this.connection.messages.subscribe((text) => this.receive(text));
    // One user's replies must not reach the next user.
    this.connection.at('newUser', () => this.records.clear());
  }

  private receive(text: string): void {
    const { message, conflict } = readFrame(text);
    if (conflict) this.conflicts.wsReport({ responseBody: text }, conflict === 'silent');
    if (!message) return;
    this.calls.acknowledge(message);
    if (isPing(message)) this.takePing(message);
    else if (isCloser(message)) this.connection.initSocket();
    else if (message.method) this.take(message, message.method);
  }

  /**
   * Handles a ping. Only the type "Ping" answers this client's own ping; others, such as "PingAll",
   * don't.
   */
  private takePing({ type, message }: IncomingMessage): void {
    this.identity.log('Ping answered', message);
    if (type === 'Ping') this.connection.ping.answered();
  }

  private take(message: IncomingMessage, method: string): void {
    this.calls.replied(method);
    if (!this.report(message)) return;
    if (this.records.publish(message)) this.calls.answer(method, message.metadata?.uuid);
    else this.calls.callAgain(method.replace(/^[rb]_/, ''));
  }

  /** Reports a failed call. Returns false if the message must not be passed on. */
  private report(message: IncomingMessage): boolean {
    const kind = errorKind(message);
    if (kind === 'unsentMessage') {
      const [title, text] = ['chat.cantSendTitle', 'chat.cantSendMessage'].map((key) =>
        this.texts.instant(key),
      );
      void this.toasts.presentToastWithOptions(text, title);
      return false;
    }
    if (kind === 'intent') {
      void this.toasts.presentToast(`SocketError of ${message.responseMessage}`);
    } else if (kind) {
      const { method, responseMessage } = message;
      this.identity.log('The live server reports an error', method, responseMessage);
    }
    return true;
  }
}
