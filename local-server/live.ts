import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { accountById, type Account } from './samples/accounts.ts';
import type { Store } from './store.ts';

/** A call over the live connection, sent by somebody who proved to be that account. */
export interface LiveCall {
  method: string;
  account: Account;
  /** The whole envelope. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each method reads its own fields
  data: any;
  store: Store;
  live: LiveServer;
}

export interface LiveReply {
  responseType?: 'success' | 'error';
  responseData?: unknown;
  responseMessage?: string;
}

export type LiveMethods = Record<string, (call: LiveCall) => LiveReply>;

/** How the connections of one account, or of all, misbehave on request. */
export interface LiveTrouble {
  /** Replies come this much later. */
  delayMs?: number;
  /** Calls and pings arrive and are never answered. */
  silent?: boolean;
}

/** Serves "/servlet/chat": one socket for each open app, calls answered by method. */
export class LiveServer {
  /** Every call received, for tests. */
  readonly calls: { method: string; userAccountId: number; uuid: string; road: string }[] = [];
  trouble: LiveTrouble = {};
  private readonly sockets = new Map<WebSocket, number>();
  private readonly server = new WebSocketServer({ noServer: true });
  private readonly store: Store;
  private readonly methods: LiveMethods;

  constructor(store: Store, methods: LiveMethods) {
    this.store = store;
    this.methods = methods;
  }

  accept(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const query = new URLSearchParams(request.url?.split('?')[1]);
    this.server.handleUpgrade(request, socket, head, (client) => {
      this.sockets.set(client, Number(query.get('userId')));
      client.on('message', (message) => this.receive(String(message), 'socket'));
      client.on('close', () => this.sockets.delete(client));
      client.on('error', () => client.terminate());
    });
  }

  /** One envelope, by either road; its answer always goes out over the sockets of its sender. */
  receive(message: string, road: 'socket' | 'http'): boolean {
    let data;
    try {
      data = JSON.parse(message);
    } catch {
      return false;
    }
    if (data.ping) {
      this.send(Number(data.userAccountId), { type: 'Ping', message: 'P' });
      return true;
    }
    const uuid = data.metadata?.uuid ?? '';
    this.calls.push({ method: data.method, userAccountId: data.userAccountId, uuid, road });
    if (this.calls.length > 1000) this.calls.splice(0, 500);
    const account = accountById(this.store, Number(data.userAccountId));
    if (!account || account.user.uniqueIdentifier !== data.userHash) return false;
    this.send(account.user.userAccountId, {
      method: `r_${data.method}`,
      club: data.club ?? '',
      metadata: data.metadata,
      ...this.answer({ method: data.method, account, data, store: this.store, live: this }),
    });
    this.store.changed();
    return true;
  }

  private answer(call: LiveCall): LiveReply {
    const method = Object.hasOwn(this.methods, call.method) && this.methods[call.method];
    if (!method) return { responseType: 'error', responseMessage: `No method ${call.method}` };
    try {
      return { responseType: 'success', ...method(call) };
    } catch (error) {
      return { responseType: 'error', responseMessage: String(error) };
    }
  }

  /** Tells every open app of an account something; "b_" names a broadcast, "r_" a notice. */
  send(userAccountId: number, message: object): void {
    const { delayMs = 0, silent } = this.trouble;
    if (silent) return;
    const text = JSON.stringify(message);
    const deliver = () => {
      for (const [client, owner] of this.sockets) {
        if (owner === userAccountId && client.readyState === client.OPEN) client.send(text);
      }
    };
    if (delayMs) setTimeout(deliver, delayMs).unref();
    else deliver();
  }

  /** Cuts the connections of one account, or of all: without a word, or with a closing code. */
  drop(userAccountId?: number, code?: number): void {
    for (const [client, owner] of this.sockets) {
      if (userAccountId !== undefined && owner !== userAccountId) continue;
      if (code) client.close(code);
      else client.terminate();
    }
  }

  connections(userAccountId?: number): number {
    const owners = [...this.sockets.values()];
    return userAccountId === undefined
      ? owners.length
      : owners.filter((owner) => owner === userAccountId).length;
  }

  close(): void {
    this.drop();
    this.server.close();
  }
}
