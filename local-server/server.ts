import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { findByPath, LOGIN_PAGE, Reply, type ActionRequest } from './action.ts';
import { actions, liveMethods } from './sections.ts';
import { mails } from './core/mail.ts';
import { readAddress } from './address.ts';
import { assistantOrigin, OPEN_TO_ALL } from './assistant/own-address.ts';
import { AppFiles } from './app-files.ts';
import { readBody } from './body.ts';
import { ControlDesk, type Trouble, withoutSecrets } from './control.ts';
import { deskFiles } from './control-page.ts';
import { sendFilm } from './viewer/films.ts';
import { LiveServer } from './live.ts';
import { sendMedia } from './media.ts';
import { packedFor } from './packed.ts';
import { signedIn } from './sessions.ts';
import { disarmDrawings, isOrder, isOwnCall, isOwnPage } from './own-calls.ts';
import { admitPhonePage } from './phone-pages.ts';
import { sendUpload } from './sketches/pictures.ts';
import { receiveUpload, STORAGE_PATH } from './storage/storage.ts';
import { Store } from './store.ts';

export interface LocalServerOptions {
  /** 0 takes a free port. */
  port?: number;
  /** The file that keeps the records; without one they are kept in memory. */
  data?: string;
  /** By which mails lead here; without one, this machine's own name. */
  address?: string;
  /** Folder of the built app. */
  app: string;
}

export interface LocalServer {
  origin: string;
  store: Store;
  live: LiveServer;
  close(): Promise<void>;
}

/** Starts the local server on the loopback address. */
export async function startLocalServer(options: LocalServerOptions): Promise<LocalServer> {
  const store = new Store(options.data);
  const live = new LiveServer(store, liveMethods);
  const desk = new ControlDesk();
  const files = new AppFiles(options.app);
  const house: House = { store, live, desk, files, address: options.address ?? '' };
  const server = createServer((request, response) => {
    answer(request, response, house).catch((error) => {
      console.error(request.method, withoutSecrets(request.url ?? ''), error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    });
  });
  // A busy machine may pause longer than the usual five seconds between two requests of one line.
  server.keepAliveTimeout = 60_000;
  server.on('upgrade', (request, socket, head) => {
    const { path, sessionId } = readAddress(request.url ?? '');
    const signed = signedIn(store, [sessionCookie(request), sessionId]);
    if (path === 'servlet/chat' && isOwnPage(request))
      live.accept(request, socket, head, signed?.session);
    else socket.destroy();
  });
  await listen(server, options.port ?? 0);
  const origin = `http://localhost:${(server.address() as AddressInfo).port}`;
  house.address ||= origin;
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

function sessionCookie(request: IncomingMessage): string | undefined {
  return /JSESSIONID=([^;]+)/.exec(request.headers.cookie ?? '')?.[1];
}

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
  address: string;
}

/** In a class's account, what these save belongs to one of its pupils, or to the teacher. */
const SAVES =
  /^drills\/(?:Animator\/Save|ChalkBoard\/Copy|ClearClipboard|Planner\/Save|SaveCustomPractice|Session\/SetupAws|Sketch\/SetupAws|Sketches\/ConvertToSketch)\.do$/;

async function answer(
  request: IncomingMessage,
  response: ServerResponse,
  { store, live, desk, files, address }: House,
): Promise<void> {
  disarmDrawings(response);
  if (admitPhonePage(request, response)) return;
  const { path, query, sessionId } = readAddress(request.url ?? '/');
  const method = request.method ?? 'GET';
  const deskFile = deskFiles[path];
  if (deskFile) {
    response.writeHead(200, { 'content-type': deskFile.type }).end(deskFile.body);
    return;
  }
  if (path.startsWith('assistant/')) {
    for (const [name, value] of Object.entries(OPEN_TO_ALL)) response.setHeader(name, value);
    if (method === 'OPTIONS') {
      response.writeHead(204).end();
      return;
    }
  }
  const isDesk = path === 'local' || path.startsWith('local/');
  const action = findByPath(actions, path);
  if (path.startsWith(STORAGE_PATH)) {
    const trouble = await troubleAt(desk, path);
    if (trouble) {
      request.resume();
      spoil(trouble, response);
    } else await receiveUpload(store, request, response);
    return;
  }
  if (!isDesk && !action) {
    const isMedia =
      sendUpload(path, store, request, response) ||
      sendMedia(path, store, request, response) ||
      sendFilm(path, store, request, response);
    if (!isMedia) files.send(path, request, response);
    return;
  }

  if (isOrder(method, path) && !isOwnCall(request, path)) {
    request.resume();
    response.writeHead(403).end();
    return;
  }
  const body = await readBody(request);
  const signed = signedIn(store, [sessionCookie(request), sessionId]);
  const origin = `http://${request.headers.host}`;
  const full: ActionRequest = {
    method,
    path,
    wild: action?.wild ?? [],
    fields: new URLSearchParams([...body.fields, ...query]),
    body: body.text,
    files: body.files,
    origin,
    siteAddress: address,
    pageOrigin: request.headers.origin ?? origin,
    assistantOrigin: assistantOrigin(request),
    sessionId: signed?.session.id,
    authorization: request.headers.authorization,
    cookie: request.headers.cookie,
    store,
    live,
  };
  if (isDesk) {
    send(request, response, new Reply(desk.answer(full, mails(store))));
    return;
  }
  if (!action) return;

  const logged = {
    method,
    address: withoutSecrets(request.url ?? ''),
    body: withoutSecrets(body.text.slice(0, 20_000)),
    signedIn: !!signed,
    status: 0,
  };
  desk.log(logged);
  const trouble = await troubleAt(desk, path);
  if (trouble && !trouble.isDone) {
    logged.status = spoil(trouble, response);
    return;
  }
  const { reads, open, run } = action.found;
  let reply: unknown;
  const isKnown = signed && !(signed.isClassAlone && SAVES.test(path));
  if (isKnown || open) reply = await run({ ...full, account: signed?.account });
  else if (reads === 'text') reply = LOGIN_PAGE;
  else reply = new Reply('', 666);
  store.changed();
  logged.status = trouble
    ? spoil(trouble, response)
    : send(request, response, reply instanceof Reply ? reply : new Reply(reply));
}

/** Waits as the control desk has ordered for this path; gives an order for another answer, too. */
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

/** Writes a reply: bytes and texts as they are, everything else as JSON. */
function send(request: IncomingMessage, response: ServerResponse, reply: Reply): number {
  let { body } = reply;
  let { status } = reply;
  let headers = reply.headers;
  if (body instanceof Reply) ({ body, status, headers } = body);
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
