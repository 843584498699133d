import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { readRecord } from './incoming.ts';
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

/** How the live connection misbehaves on request. */
export interface LiveTrouble {
  /** The one method that it concerns; "ping" for pings, absent for all. */
  method?: string;
  /** Answers come this much later. */
  delayMs?: number;
  /** Calls are done and never answered. */
  silent?: boolean;
  /** Calls are neither done nor answered, as if they had been lost on the way. */
  deaf?: boolean;
  /** What the server writes in place of the answer, when it failed to do the call. */
  says?: string;
}

interface Client {
  socket: WebSocket;
  /** By which calls that come by HTTP name the connection that hears the answer. */
  trackingId: string;
  userAccountId: number;
  /** Of the browser that opened it. */
  sessionId: string | undefined;
  /** Whether it showed that it belongs to that account; until then it hears nothing of it. */
  proven: boolean;
}

const HEARTBEAT_SECONDS = 30;
const HEARTBEAT = 'X';

/** Serves "/servlet/chat": one socket for each open app, calls answered by method. */
export class LiveServer {
  /** Every call received, for tests. */
  readonly calls: { method: string; userAccountId: number; uuid: string; road: string }[] = [];
  trouble: LiveTrouble = {};
  private readonly clients = new Set<Client>();
  private readonly server = new WebSocketServer({ noServer: true });
  private readonly store: Store;
  private readonly methods: LiveMethods;
  /** Answers by call, since a client repeats what it got no answer to. */
  private readonly answers = new Map<string, object>();
  private readonly heartbeat: NodeJS.Timeout;

  constructor(store: Store, methods: LiveMethods) {
    this.store = store;
    this.methods = methods;
    const beat = () => this.clients.forEach(({ socket }) => socket.send(HEARTBEAT));
    this.heartbeat = setInterval(beat, HEARTBEAT_SECONDS * 1000).unref();
  }

  /** `signed` is the session that the browser sent along. */
  accept(
    request: IncomingMessage,
    connection: Duplex,
    head: Buffer,
    signed?: { id: string; userAccountId: number },
  ): void {
    const query = new URLSearchParams(request.url?.split('?')[1]);
    const userAccountId = Number(query.get('userId'));
    this.server.handleUpgrade(request, connection, head, (socket) => {
      const proven = signed?.userAccountId === userAccountId;
      const known = Number(query.get('X-Atmosphere-tracking-id')) !== 0;
      const trackingId = (known && query.get('X-Atmosphere-tracking-id')) || randomUUID();
      const client: Client = {
        ...{ socket, trackingId, userAccountId, proven },
        sessionId: signed?.id,
      };
      this.clients.add(client);
      socket.on('message', (message) => this.receive(String(message), client));
      socket.on('close', () => this.clients.delete(client));
      socket.on('error', () => socket.terminate());
      if (query.has('X-atmo-protocol'))
        socket.send(`${trackingId}|${HEARTBEAT_SECONDS}|${HEARTBEAT}|`);
    });
  }

  /**
   * One envelope, over a socket or by HTTP; its answer always goes out over the sockets of its
   * sender. False when it is no call of a known sender.
   */
  receive(message: string, from?: Client): boolean {
    // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each method reads its own fields
    const data: any = readRecord(message);
    if (!data) return false;
    if (data.ping) {
      if (from) this.deliver([from], { type: 'Ping', message: 'P' }, this.troubleOf('ping'));
      return true;
    }
    const { method, metadata, userAccountId } = data;
    const uuid: string = metadata?.uuid ?? '';
    this.calls.push({ method, userAccountId, uuid, road: from ? 'socket' : 'http' });
    if (this.calls.length > 1000) this.calls.splice(0, 500);
    const account = accountById(this.store, Number(userAccountId));
    if (!account || account.user.uniqueIdentifier !== data.userHash) return false;
    for (const client of this.clientsOf(account.user.userAccountId)) {
      if (client === from || client.trackingId === data.uuid) client.proven = true;
    }
    const trouble = this.troubleOf(method);
    if (trouble.deaf) return true;
    const reply = trouble.says ?? this.answerOnce({ method, account, data, uuid });
    this.deliver(this.listeners(account.user.userAccountId), reply, trouble);
    this.store.changed();
    return true;
  }

  /** A call that comes again, because its answer was lost, is not done again. */
  private answerOnce(call: Omit<LiveCall, 'store' | 'live'> & { uuid: string }): object {
    const { method, account, data, uuid } = call;
    const key = `${account.user.userAccountId} ${uuid}`;
    const known = this.answers.get(key);
    if (known) return known;
    const answer = {
      method: `r_${method}`,
      club: data.club ?? '',
      metadata: data.metadata,
      ...this.answer({ method, account, data, store: this.store, live: this }),
    };
    if (uuid) this.answers.set(key, structuredClone(answer));
    if (this.answers.size > 1000) this.answers.delete(this.answers.keys().next().value ?? '');
    return answer;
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

  private troubleOf(method: string): LiveTrouble {
    const { trouble } = this;
    return !trouble.method || trouble.method === method ? trouble : {};
  }

  private clientsOf(userAccountId: number): Client[] {
    return [...this.clients].filter((client) => client.userAccountId === userAccountId);
  }

  private listeners(userAccountId: number): Client[] {
    return this.clientsOf(userAccountId).filter(({ proven }) => proven);
  }

  private deliver(clients: Client[], message: object | string, trouble: LiveTrouble): void {
    if (trouble.silent || trouble.deaf) return;
    const text = typeof message === 'string' ? message : JSON.stringify(message);
    const deliver = () => {
      for (const { socket } of clients) if (socket.readyState === socket.OPEN) socket.send(text);
    };
    if (trouble.delayMs) setTimeout(deliver, trouble.delayMs).unref();
    else deliver();
  }

  /** Tells every open app of an account something; "b_" names a broadcast, "r_" a notice. */
  send(userAccountId: number, message: object): void {
    this.deliver(this.listeners(userAccountId), message, this.troubleOf(''));
  }

  /** Has every open app of an account connect anew. */
  sendCloser(userAccountId: number): void {
    const closer = JSON.stringify({ userName: 'KestrovaAdmin', type: 'Closer' });
    for (const { socket } of this.clientsOf(userAccountId)) socket.send(closer);
  }

  /**
   * Cuts the connections of one account, or of all: without a word, or with a closing code, which
   * is 4000 and the status.
   */
  drop(userAccountId?: number, code?: number): void {
    for (const { socket, userAccountId: owner } of this.clients) {
      if (userAccountId !== undefined && owner !== userAccountId) continue;
      if (code) socket.close(code);
      else socket.terminate();
    }
  }

  /** Ends what was opened by a session that is over. */
  hangUp(sessionId: string): void {
    for (const client of this.clients) if (client.sessionId === sessionId) client.socket.close();
  }

  connections(userAccountId?: number): number {
    return userAccountId === undefined ? this.clients.size : this.clientsOf(userAccountId).length;
  }

  close(): void {
    clearInterval(this.heartbeat);
    this.drop();
    this.server.close();
  }
}
