import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { LONGEST, type Outside, readRecord } from './incoming.ts';
import { isPupilMissing, type SignedInPerson, type Person, pupilIdOf } from './person.ts';
import { accountById, type Account } from './samples/accounts.ts';
import { findSession, personIn } from './sessions.ts';
import type { Store } from './store.ts';

interface Envelope extends Outside {
  ping?: unknown;
  metadata?: Outside;
}

/** A call over the live connection. The sender has proved to be that account. */
export interface LiveCall {
  account: Account;
  person: SignedInPerson;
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

/** Failures of the live connection that tests can order. */
export interface SimulatedLiveFailure {
  /** Method that fails; "ping" for pings, absent for all. */
  method?: string;
  /** Delay of the answers. */
  delayMs?: number;
  /** Calls are carried out but not answered. */
  silent?: boolean;
  /** Calls are neither carried out nor answered. */
  deaf?: boolean;
  /** Sent in place of the answer; the call isn't carried out. */
  says?: string;
}

interface Client {
  socket: WebSocket;
  /** Names the connection in calls that are sent by HTTP, so that the answer goes there. */
  trackingId: string;
  userAccountId: number;
  /** Session of the browser that opened the connection. It also tells which pupil is signed in. */
  sessionId: string | undefined;
  /** Whether the connection has proved to belong to the account. Until then it receives nothing. */
  proven: boolean;
}

const HEARTBEAT_SECONDS = 30;
const HEARTBEAT = 'X';

/** Serves the WebSocket at "/servlet/chat". Each open app has one connection. */
export class LiveServer {
  /** The last calls of known senders, for tests. */
  readonly calls: { method?: string; userAccountId?: number; uuid: string; road: string }[] = [];
  failure: SimulatedLiveFailure = {};
  private readonly clients = new Set<Client>();
  private readonly server = new WebSocketServer({ noServer: true, maxPayload: LONGEST });
  private readonly store: Store;
  private readonly methods: LiveMethods;
  /** Answers by call, because a client repeats a call if it gets no answer. */
  private readonly answers = new Map<string, object>();
  private readonly heartbeat: NodeJS.Timeout;

  constructor(store: Store, methods: LiveMethods) {
    this.store = store;
    this.methods = methods;
    const beat = () => this.clients.forEach(({ socket }) => socket.send(HEARTBEAT));
    this.heartbeat = setInterval(beat, HEARTBEAT_SECONDS * 1000).unref();
  }

  /** Accepts a WebSocket connection. `signed` is the browser's session. */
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
   * Handles one message, sent over a socket or by HTTP. The answer always goes to the sender's
   * sockets. Returns false if the message or its sender isn't valid.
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
      if (from) this.deliver([from], { type: 'Ping', message: 'P' }, this.failureOf('ping'));
      return true;
    }
    const { method = '', metadata, userAccountId } = data;
    const uuid = metadata?.uuid ?? '';
    const account = accountById(this.store, Number(userAccountId));
    if (!account || account.user.uniqueIdentifier !== data.userHash) return false;
    this.calls.push({ method, userAccountId, uuid, road: from ? 'socket' : 'http' });
    if (this.calls.length > 1000) this.calls.splice(0, 500);
    const id = account.user.userAccountId;
    const named = this.clientsOf(id).find(({ trackingId }) => trackingId === data.uuid) ?? from;
    for (const client of [named, from]) if (client?.userAccountId === id) client.proven = true;
    const failure = this.failureOf(method);
    if (failure.deaf) return true;
    const person = { ...this.personAt(id, sessionId), account };
    const reply =
      failure.says ?? this.answerOnce(person, data, `${id} ${pupilIdOf(person)} ${uuid}`);
    this.store.changed();
    // Pupils must not receive each other's answers. While no pupil is signed in, only the caller
    // receives them.
    const isSame = ({ sessionId: own }: Client) =>
      !isPupilMissing(person) && pupilIdOf(this.personAt(id, own)) === pupilIdOf(person);
    const hearers = this.listeners(id).filter((client) => client === named || isSame(client));
    this.deliver(hearers, reply, failure);
    return true;
  }

  /**
   * Returns the person who uses an account in a session. The pupil is known only if the session
   * belongs to that account.
   */
  private personAt(userAccountId: number, sessionId: string | undefined): Person {
    const session = findSession(this.store, sessionId);
    const isOwn = session?.userAccountId === userAccountId;
    return personIn(this.store, isOwn ? session : { userAccountId });
  }

  /**
   * Carries out a call. If it is repeated because its answer was lost, returns the same answer
   * again.
   */
  private answerOnce(person: SignedInPerson, data: Envelope, key: string): object {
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

  /** Runs the method of a call. Errors are sent back to the caller. */
  private answer(person: SignedInPerson, data: Envelope): LiveReply {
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

  private failureOf(method: string): SimulatedLiveFailure {
    const { failure } = this;
    return !failure.method || failure.method === method ? failure : {};
  }

  private clientsOf(userAccountId: number): Client[] {
    return [...this.clients].filter((client) => client.userAccountId === userAccountId);
  }

  private listeners(userAccountId: number): Client[] {
    return this.clientsOf(userAccountId).filter(({ proven }) => proven);
  }

  private deliver(
    clients: Client[],
    message: object | string,
    failure: SimulatedLiveFailure,
  ): void {
    if (failure.silent || failure.deaf) return;
    const text = typeof message === 'string' ? message : JSON.stringify(message);
    const deliver = () => {
      for (const { socket } of clients) if (socket.readyState === socket.OPEN) socket.send(text);
    };
    if (failure.delayMs) setTimeout(deliver, failure.delayMs).unref();
    else deliver();
  }

  /**
   * Sends each connection the message that `messageFor` returns for its person. A `method` with "b_"
   * is a broadcast, with "r_" a reply or notice.
   */
  notify(messageFor: (person: Person) => object | undefined): void {
    for (const client of this.clients) {
      const message =
        client.proven && messageFor(this.personAt(client.userAccountId, client.sessionId));
      if (message) this.deliver([client], message, this.failureOf(''));
    }
  }

  /** Makes all open apps of an account reconnect. */
  sendCloser(userAccountId: number): void {
    const closer = JSON.stringify({ userName: 'KestrovaAdmin', type: 'Closer' });
    for (const { socket } of this.clientsOf(userAccountId)) socket.send(closer);
  }

  /**
   * Ends the connections of one account, or of all. With a code (4000 plus a status), they are
   * closed; without one, they are cut.
   */
  drop(userAccountId?: number, code?: number): void {
    for (const { socket, userAccountId: owner } of this.clients) {
      if (userAccountId !== undefined && owner !== userAccountId) continue;
      if (code) socket.close(code);
      else socket.terminate();
    }
  }

  /** Closes the connections of a session that has ended. */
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
