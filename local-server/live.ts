import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { type Outside, readRecord } from './incoming.ts';
import { isClass, type Member, type Person, pupilIdOf } from './person.ts';
import { accountById, type Account } from './samples/accounts.ts';
import { findSession, personIn } from './sessions.ts';
import type { Store } from './store.ts';

interface Envelope extends Outside {
  ping?: unknown;
  metadata?: Outside;
}

/** A call over the live connection, sent by somebody who proved to be that account. */
export interface LiveCall {
  account: Account;
  person: Member;
  data: Envelope;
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
  /** Of the browser that opened it; by this it knows its pupil. */
  sessionId: string | undefined;
  /** Whether it showed that it belongs to that account; until then it hears nothing of it. */
  proven: boolean;
}

const HEARTBEAT_SECONDS = 30;
const HEARTBEAT = 'X';

/** Serves "/servlet/chat": one socket for each open app, calls answered by method. */
export class LiveServer {
  /** Every call received, for tests. */
  readonly calls: { method?: string; userAccountId?: number; uuid: string; road: string }[] = [];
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
      socket.on('message', (message) => this.receive(String(message), client.sessionId, client));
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
  receive(message: string, sessionId: string | undefined, from?: Client): boolean {
    try {
      return this.take(message, sessionId, from);
    } catch (error) {
      console.error('live', error);
      return false;
    }
  }

  private take(message: string, sessionId: string | undefined, from?: Client): boolean {
    const data = readRecord<Envelope>(message);
    if (!data) return false;
    if (data.ping) {
      if (from) this.deliver([from], { type: 'Ping', message: 'P' }, this.troubleOf('ping'));
      return true;
    }
    const { method = '', metadata, userAccountId } = data;
    const uuid = metadata?.uuid ?? '';
    this.calls.push({ method, userAccountId, uuid, road: from ? 'socket' : 'http' });
    if (this.calls.length > 1000) this.calls.splice(0, 500);
    const account = accountById(this.store, Number(userAccountId));
    if (!account || account.user.uniqueIdentifier !== data.userHash) return false;
    const id = account.user.userAccountId;
    const named = this.clientsOf(id).find(({ trackingId }) => trackingId === data.uuid) ?? from;
    for (const client of [named, from]) if (client?.userAccountId === id) client.proven = true;
    const trouble = this.troubleOf(method);
    if (trouble.deaf) return true;
    const person = { ...this.personAt(id, sessionId), account };
    const reply =
      trouble.says ?? this.answerOnce(person, data, `${id} ${pupilIdOf(person)} ${uuid}`);
    this.store.changed();
    // Pupils hear nothing of each other's, and of a class alone nobody knows who has called.
    const isClassAlone = isClass(person) && !person.pupil;
    const isSame = ({ sessionId: own }: Client) =>
      !isClassAlone && pupilIdOf(this.personAt(id, own)) === pupilIdOf(person);
    const hearers = this.listeners(id).filter((client) => client === named || isSame(client));
    this.deliver(hearers, reply, trouble);
    return true;
  }

  /** Who that account is to a session: none of its pupils, where the session is another account's. */
  private personAt(userAccountId: number, sessionId: string | undefined): Person {
    const session = findSession(this.store, sessionId);
    const isOwn = session?.userAccountId === userAccountId;
    return personIn(this.store, isOwn ? session : { userAccountId });
  }

  /** A call that comes again, because its answer was lost, is not done again. */
  private answerOnce(person: Member, data: Envelope, key: string): object {
    const known = this.answers.get(key);
    if (known) return known;
    const answer = {
      method: `r_${data.method}`,
      club: data.club ?? '',
      metadata: data.metadata,
      ...this.answer(person, data),
    };
    if (data.metadata?.uuid) this.answers.set(key, structuredClone(answer));
    if (this.answers.size > 1000) this.answers.delete(this.answers.keys().next().value ?? '');
    return answer;
  }

  /** What a method throws is told to its caller alone. */
  private answer(person: Member, data: Envelope): LiveReply {
    const { account, store } = person;
    const name = data.method ?? '';
    const method = Object.hasOwn(this.methods, name) && this.methods[name];
    if (!method) return { responseType: 'error', responseMessage: `No method ${name}` };
    try {
      return { responseType: 'success', ...method({ account, person, data, store, live: this }) };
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

  /** Tells everybody who is here what they may hear of it: "b_" names a broadcast, "r_" a notice. */
  tell(heard: (person: Person) => object | undefined): void {
    for (const client of this.clients) {
      const message = client.proven && heard(this.personAt(client.userAccountId, client.sessionId));
      if (message) this.deliver([client], message, this.troubleOf(''));
    }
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
