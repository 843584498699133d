import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { ConflictWithRecoveryService } from '../core/conflict-with-recovery.service';
import { ToastService } from '../core/toast.service';
import { errorKind, type IncomingMessage, isCloser, isPing, readFrame } from './incoming';
import { LiveCalls } from './live-calls';
import { LiveConnection } from './live-connection';
import { LiveIdentity } from './live-identity';
import { LiveRecords } from './live-records';

/** Brings what the server sends to whom it concerns: the connection, the waiting calls, the sections. */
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
    // What one user asked for is not answered under the name of the next.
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

  /** A type such as "PingAll" is no answer to a ping of this client. */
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

  /** Tells of a failed call; false when nobody else is to hear of it. */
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
