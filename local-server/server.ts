import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import {
  type Action,
  type ActionRequest,
  findByPath,
  LOGIN_PAGE,
  Reply,
  type SignedInRequest,
} from './action.ts';
import { actions, liveMethods } from './sections.ts';
import { mails } from './core/mail.ts';
import { type Address, originOf, readAddress } from './address.ts';
import { assistantOrigin, OPEN_TO_ALL } from './assistant/own-address.ts';
import { AppFiles } from './app-files.ts';
import { readBody } from './body.ts';
import { isTooLong } from './incoming.ts';
import { ControlDesk, type Trouble, withoutSecrets } from './control.ts';
import { deskFiles } from './control-page.ts';
import { GUEST } from './plans/published-links.ts';
import { sendFilm } from './viewer/films.ts';
import { LiveServer } from './live.ts';
import { sendMedia } from './media.ts';
import { packedFor } from './packed.ts';
import { isPupilMissing } from './person.ts';
import { personIn, signedIn } from './sessions.ts';
import {
  type Admitted,
  admitPage,
  disarmDrawings,
  isForThisMachine,
  isFromThisMachine,
  isOrder,
  isOwnCall,
  isOwnPage,
  PHONE_PAGES,
} from './own-calls.ts';
import { sendUpload } from './sketches/pictures.ts';
import { receiveUpload, STORAGE_PATH } from './storage/storage.ts';
import { Store } from './store.ts';

export interface LocalServerOptions {
  /** 0 chooses a free port. */
  port?: number;
  /** File for the records; without one they are only kept in memory. */
  data?: string;
  /** Address of this server in e-mails; defaults to localhost. */
  address?: string;
  /** Origins of pages on other hosts that may call this server, such as the app's. */
  pages?: string[];
  /** Folder of the built app. */
  app: string;
}

export interface LocalServer {
  origin: string;
  store: Store;
  live: LiveServer;
  close(): Promise<void>;
}

/** Starts the local server. Only this machine can reach it. */
export async function startLocalServer(options: LocalServerOptions): Promise<LocalServer> {
  const store = new Store(options.data);
  const live = new LiveServer(store, liveMethods);
  const desk = new ControlDesk();
  const files = new AppFiles(options.app);
  const admitted = [...PHONE_PAGES, ...(options.pages ?? [])];
  const house: House = { store, live, desk, files, admitted, origin: '', address: '' };
  const server = createServer((request, response) => {
    answer(request, response, house).catch((error) => {
      console.error(request.method, withoutSecrets(request.url ?? ''), error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    });
  });
  // Longer than the default of 5 s, because a busy machine may pause between two requests on a
  // connection.
  server.keepAliveTimeout = 60_000;
  // A long film on a slow network may take hours.
  server.requestTimeout = 0;
  server.on('upgrade', (request, socket, head) => {
    const { path, sessionId } = readAddress(request.url ?? '');
    const session = signedIn(store, [cookie(request, 'JSESSIONID'), sessionId]);
    if (path === 'servlet/chat' && isOwnPage(request, admitted))
      live.accept(request, socket, head, session);
    else socket.destroy();
  });
  await listen(server, options.port ?? 0).catch((error) => {
    store.close();
    throw error;
  });
  const origin = `http://localhost:${(server.address() as AddressInfo).port}`;
  Object.assign(house, { origin, address: options.address || origin });
  return {
    origin,
    store,
    live,
    async close() {
      live.close();
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
      store.close();
    },
  };
}

const cookie = ({ headers }: IncomingMessage, name: string): string | undefined =>
  new RegExp(`\\b${name}=([^;]+)`).exec(headers.cookie ?? '')?.[1];

function listen(server: Server, port: number): Promise<void> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, 'localhost', resolve);
  });
}

interface House {
  store: Store;
  live: LiveServer;
  desk: ControlDesk;
  files: AppFiles;
  admitted: Admitted;
  /** Where this server listens; `address` is the one for e-mails. */
  origin: string;
  address: string;
}

/** A request and everything that is needed to answer it. */
interface Visit extends Address {
  house: House;
  method: string;
  request: IncomingMessage;
  response: ServerResponse;
}

async function answer(
  request: IncomingMessage,
  response: ServerResponse,
  house: House,
): Promise<void> {
  const method = request.method ?? 'GET';
  const visit: Visit = { ...readAddress(request.url ?? '/'), method, request, response, house };
  const { path } = visit;
  disarmDrawings(response);
  if (admitPage(request, response, house.admitted) || admitToAssistant(visit)) return;
  if (isForThisMachine(path) && !isFromThisMachine(request, house.address))
    return refuse(visit, 404);
  if (path.startsWith(STORAGE_PATH)) return takeFile(visit);
  const isDesk = path === 'local' || path.startsWith('local/');
  const action = findByPath(actions, path);
  if (Object.hasOwn(deskFiles, path) || (!isDesk && !action)) return sendStored(visit);
  if (isOrder(method, path) && !isOwnCall(request, path, house.admitted)) return refuse(visit, 403);
  const reply = await house.store.during(async () => {
    const asked = await read(visit, action?.wild);
    if (action) return act(visit, action.found, asked);
    const answer = house.desk.answer(asked, mails(house.store));
    return () => send(visit, answer);
  });
  // Nothing may be reported as saved before it is.
  house.store.changed();
  reply();
}

function refuse({ request, response }: Visit, status: number): void {
  request.resume();
  response.writeHead(status).end();
}

/**
 * Lets pages of all origins ask the assistant (CORS). Returns true if that was all that the request
 * asked for.
 */
function admitToAssistant({ method, path, response }: Visit): boolean {
  if (!path.startsWith('assistant/')) return false;
  for (const [name, value] of Object.entries(OPEN_TO_ALL)) response.setHeader(name, value);
  if (method !== 'OPTIONS') return false;
  response.writeHead(204).end();
  return true;
}

async function takeFile({ house, path, request, response }: Visit): Promise<void> {
  const trouble = await troubleAt(house.desk, path);
  if (!trouble) return receiveUpload(house.store, request, response);
  request.resume();
  spoil(trouble, response);
}

function sendStored(visit: Visit): void {
  const { house, path, request, response } = visit;
  const wanted = { ...visit, store: house.store };
  const deskFile = Object.hasOwn(deskFiles, path) && deskFiles[path];
  if (deskFile) response.writeHead(200, { 'content-type': deskFile.type }).end(deskFile.body);
  else if (!sendUpload(wanted) && !sendMedia(wanted) && !sendFilm(wanted))
    house.files.send(path, request, response);
}

async function read(visit: Visit, wild: string[] = []): Promise<ActionRequest> {
  const { house, method, path, query, request } = visit;
  const { headers, socket } = request;
  const { address: siteAddress, live, origin: ownOrigin, store } = house;
  const body = await readBody(request);
  const session = signedIn(store, [cookie(request, 'JSESSIONID'), visit.sessionId]);
  const origin = originOf(request);
  return {
    ...{ method, path, wild, origin, ownOrigin, siteAddress, store, live },
    fields: new URLSearchParams([...body.fields, ...query]),
    body: body.text,
    files: body.files,
    pageOrigin: headers.origin ?? origin,
    assistantOrigin: assistantOrigin(request),
    person: { ...personIn(store, session), guest: cookie(request, GUEST) },
    sessionId: session?.id,
    from: `${headers['x-forwarded-for'] ?? socket.remoteAddress}`.split(/, */).at(-1),
    isFromThisMachine: isFromThisMachine(request, siteAddress),
    authorization: headers.authorization,
    cookie: headers.cookie,
  };
}

/**
 * Actions whose result belongs to one person. In a class's account, a pupil must be signed in for
 * them.
 */
const SAVES =
  /^drills\/(?:AddComment|Animator\/Save|ChalkBoard\/Copy|ClearClipboard|Planner\/Save|SaveCustomPractice|Session\/SetupAws|Sketch\/SetupAws|Sketches\/ConvertToSketch)\.do$/;

/** Carries out an action, and returns a function that sends the reply. */
async function act(visit: Visit, action: Action, asked: ActionRequest): Promise<() => void> {
  const { house, method, path, request, response } = visit;
  const { person } = asked;
  const logged = {
    method,
    address: withoutSecrets(request.url ?? ''),
    // A copy, because a slice would keep the whole body in memory.
    body: withoutSecrets(Buffer.from(asked.body.slice(0, 20_000)).toString()),
    signedIn: !!person.account,
    status: 0,
  };
  house.desk.log(logged);
  const trouble = await troubleAt(house.desk, path);
  if (trouble && !trouble.isDone) return () => (logged.status = spoil(trouble, response));
  const isKnown = !!person.account && !(isPupilMissing(person) && SAVES.test(path));
  const lost = action.reads === 'text' ? LOGIN_PAGE : new Reply('', 666);
  const { account } = person;
  let reply: unknown = isTooLong(asked.fields) ? new Reply('', 413) : lost;
  if (reply === lost && (isKnown || action.open))
    reply = await action.run({ ...asked, account } as SignedInRequest);
  return () => (logged.status = trouble ? spoil(trouble, response) : send(visit, reply));
}

/**
 * Waits if the control desk has ordered a delay for this path. Returns the order if it also
 * replaces the reply.
 */
async function troubleAt(desk: ControlDesk, path: string): Promise<Trouble | undefined> {
  const trouble = desk.takeTrouble(path);
  if (trouble?.delayMs) await new Promise((resolve) => setTimeout(resolve, trouble.delayMs));
  const isSpoilt = trouble?.status || trouble?.body !== undefined || trouble?.isDone;
  return isSpoilt ? trouble : undefined;
}

function spoil({ status = 200, statusText, body = '' }: Trouble, response: ServerResponse): number {
  response.writeHead(status || 200, statusText).end(body);
  return response.statusCode;
}

/** Sends a reply: texts and bytes as they are, everything else as JSON. */
function send({ request, response }: Visit, reply: unknown): number {
  const { body, headers, status } = reply instanceof Reply ? reply : new Reply(reply);
  const isText = typeof body === 'string' || Buffer.isBuffer(body);
  const all: Record<string, string | string[]> = {
    'content-type': isText ? 'text/plain; charset=utf-8' : 'application/json; charset=utf-8',
    'cache-control': 'no-store',
    ...headers,
  };
  const whole = isText ? (body as string | Buffer) : JSON.stringify(body ?? null);
  const sent = packedFor(request, String(all['content-type']), whole);
  response.writeHead(status, { ...all, ...sent.headers }).end(sent.body);
  return status;
}
