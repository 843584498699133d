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
import { type Address, originOf, readAddress } from './address.ts';
import { AppFiles } from './app-files.ts';
import { assistantOrigin, OPEN_TO_ALL } from './assistant/own-address.ts';
import { readBody } from './body.ts';
import { deskFiles } from './control-page.ts';
import { ControlDesk, type SimulatedFailure, withoutSecrets } from './control.ts';
import { mails } from './core/mail.ts';
import { isTooLong } from './incoming.ts';
import { LiveServer } from './live.ts';
import { sendMedia } from './media.ts';
import {
  type AllowedOrigins,
  handleCors,
  blockSvgScripts,
  isForThisMachine,
  isFromThisMachine,
  mayChangeData,
  isOwnCall,
  isOwnPage,
  PHONE_PAGES,
} from './own-calls.ts';
import { packedFor } from './packed.ts';
import { isPupilMissing } from './person.ts';
import { GUEST } from './plans/published-links.ts';
import { actions, liveMethods } from './sections.ts';
import { personIn, signedIn } from './sessions.ts';
import { sendUpload } from './sketches/pictures.ts';
import { receiveUpload, STORAGE_PATH } from './storage/storage.ts';
import { Store } from './store.ts';
import { sendVideo } from './viewer/videos.ts';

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
  const allowedOrigins = [...PHONE_PAGES, ...(options.pages ?? [])];
  const serverContext: ServerContext = {
    store,
    live,
    desk,
    files,
    allowedOrigins,
    origin: '',
    address: '',
  };
  const server = createServer((request, response) => {
    handleRequest(request, response, serverContext).catch((error) => {
      console.error(request.method, withoutSecrets(request.url ?? ''), error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    });
  });
  // Longer than the default of 5 s, because a busy machine may pause between two requests on a
  // connection.
  server.keepAliveTimeout = 60_000;
  // A long video on a slow network may take hours.
  server.requestTimeout = 0;
  server.on('upgrade', (request, socket, head) => {
    const { path, sessionId } = readAddress(request.url ?? '');
    const session = signedIn(store, [cookie(request, 'JSESSIONID'), sessionId]);
    if (path === 'servlet/chat' && isOwnPage(request, allowedOrigins))
      live.accept(request, socket, head, session);
    else socket.destroy();
  });
  await listen(server, options.port ?? 0).catch((error) => {
    store.close();
    throw error;
  });
  const origin = `http://localhost:${(server.address() as AddressInfo).port}`;
  Object.assign(serverContext, { origin, address: options.address || origin });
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

interface ServerContext {
  store: Store;
  live: LiveServer;
  desk: ControlDesk;
  files: AppFiles;
  allowedOrigins: AllowedOrigins;
  /** Where this server listens; `address` is the one for e-mails. */
  origin: string;
  address: string;
}

/** A request and everything that is needed to answer it. */
interface RequestContext extends Address {
  server: ServerContext;
  method: string;
  request: IncomingMessage;
  response: ServerResponse;
}

async function handleRequest(
  request: IncomingMessage,
  response: ServerResponse,
  server: ServerContext,
): Promise<void> {
  const method = request.method ?? 'GET';
  const context: RequestContext = {
    ...readAddress(request.url ?? '/'),
    method,
    request,
    response,
    server,
  };
  const { path } = context;
  blockSvgScripts(response);
  if (handleCors(request, response, server.allowedOrigins) || handleAssistantCors(context)) return;
  if (isForThisMachine(path) && !isFromThisMachine(request, server.address))
    return refuse(context, 404);
  if (path.startsWith(STORAGE_PATH)) return receiveFile(context);
  const isDesk = path === 'local' || path.startsWith('local/');
  const action = findByPath(actions, path);
  if (Object.hasOwn(deskFiles, path) || (!isDesk && !action)) return sendStaticFile(context);
  if (mayChangeData(method, path) && !isOwnCall(request, path, server.allowedOrigins))
    return refuse(context, 403);
  const reply = await server.store.during(async () => {
    const actionRequest = await readRequest(context, action?.pathParams);
    if (action) return runAction(context, action.found, actionRequest);
    const answer = server.desk.answer(actionRequest, mails(server.store));
    return () => send(context, answer);
  });
  // Nothing may be reported as saved before it is.
  server.store.changed();
  reply();
}

function refuse({ request, response }: RequestContext, status: number): void {
  request.resume();
  response.writeHead(status).end();
}

/**
 * Lets pages of all origins ask the assistant (CORS). Returns true if that has answered the request,
 * which was a preflight.
 */
function handleAssistantCors({ method, path, response }: RequestContext): boolean {
  if (!path.startsWith('assistant/')) return false;
  for (const [name, value] of Object.entries(OPEN_TO_ALL)) response.setHeader(name, value);
  if (method !== 'OPTIONS') return false;
  response.writeHead(204).end();
  return true;
}

async function receiveFile({ server, path, request, response }: RequestContext): Promise<void> {
  const failure = await failureAt(server.desk, path);
  if (!failure) return receiveUpload(server.store, request, response);
  request.resume();
  sendFailure(failure, response);
}

function sendStaticFile(context: RequestContext): void {
  const { server, path, request, response } = context;
  const wanted = { ...context, store: server.store };
  const deskFile = Object.hasOwn(deskFiles, path) && deskFiles[path];
  if (deskFile) response.writeHead(200, { 'content-type': deskFile.type }).end(deskFile.body);
  else if (!sendUpload(wanted) && !sendMedia(wanted) && !sendVideo(wanted))
    server.files.send(path, request, response);
}

async function readRequest(
  context: RequestContext,
  pathParams: string[] = [],
): Promise<ActionRequest> {
  const { server, method, path, query, request } = context;
  const { headers, socket } = request;
  const { address: siteAddress, live, origin: ownOrigin, store } = server;
  const body = await readBody(request);
  const session = signedIn(store, [cookie(request, 'JSESSIONID'), context.sessionId]);
  const origin = originOf(request);
  return {
    ...{ method, path, pathParams, origin, ownOrigin, siteAddress, store, live },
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
async function runAction(
  context: RequestContext,
  action: Action,
  actionRequest: ActionRequest,
): Promise<() => void> {
  const { server, method, path, request, response } = context;
  const { person } = actionRequest;
  const logged = {
    method,
    address: withoutSecrets(request.url ?? ''),
    // A copy, because a slice would keep the whole body in memory.
    body: withoutSecrets(Buffer.from(actionRequest.body.slice(0, 20_000)).toString()),
    signedIn: !!person.account,
    status: 0,
  };
  server.desk.log(logged);
  const failure = await failureAt(server.desk, path);
  if (failure && !failure.isDone) return () => (logged.status = sendFailure(failure, response));
  const isKnown = !!person.account && !(isPupilMissing(person) && SAVES.test(path));
  const sessionLost = action.reads === 'text' ? LOGIN_PAGE : new Reply('', 666);
  const { account } = person;
  let reply: unknown = isTooLong(actionRequest.fields) ? new Reply('', 413) : sessionLost;
  if (reply === sessionLost && (isKnown || action.open))
    reply = await action.run({ ...actionRequest, account } as SignedInRequest);
  return () => (logged.status = failure ? sendFailure(failure, response) : send(context, reply));
}

/**
 * Waits if the control desk has ordered a delay for this path. Returns the order if it also
 * replaces the reply.
 */
async function failureAt(desk: ControlDesk, path: string): Promise<SimulatedFailure | undefined> {
  const failure = desk.takeFailure(path);
  if (failure?.delayMs) await new Promise((resolve) => setTimeout(resolve, failure.delayMs));
  const replacesReply = failure?.status || failure?.body !== undefined || failure?.isDone;
  return replacesReply ? failure : undefined;
}

function sendFailure(
  { status = 200, statusText, body = '' }: SimulatedFailure,
  response: ServerResponse,
): number {
  response.writeHead(status || 200, statusText).end(body);
  return response.statusCode;
}

/** Sends a reply: texts and bytes as they are, everything else as JSON. */
function send({ request, response }: RequestContext, reply: unknown): number {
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
