import { createHash } from 'node:crypto';
import { existsSync, readFileSync, statSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, normalize } from 'node:path';
import { assistantOrigin } from './assistant/own-address.ts';
import { isWorthPacking, pack, takesPacked } from './packed.ts';
import { writtenPolicy } from './page-policy.ts';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.woff2': 'font/woff2',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.map': 'application/json',
  '.txt': 'text/plain; charset=utf-8',
};

/**
 * Pages run scripts only from their own origin, never run text as code, and connect only to this
 * server and the assistant.
 */
const POLICY = writtenPolicy({ 'frame-ancestors': ["'self'"] });

interface File {
  type: string;
  body: Buffer;
  packed: Buffer | undefined;
  /** ETag with which a browser asks whether its copy is still current. */
  tag: string;
  changed: number;
}

/** Serves the built app at "/" and at "/kv/". Addresses without a file get the app's page. */
export class AppFiles {
  private readonly files = new Map<string, File>();
  private readonly folder: string;

  constructor(folder: string) {
    this.folder = folder;
  }

  send(path: string, request: IncomingMessage, response: ServerResponse): void {
    const below = path === 'kv' || path.startsWith('kv/');
    const name = below ? path.slice(3) : path;
    const file = this.read(name);
    if (file && name !== 'index.html') this.write(file, request, response, cachingOf(name));
    else if (isFileRequest(name, request)) response.writeHead(404).end();
    else this.sendPage(below, request, response);
  }

  private sendPage(below: boolean, request: IncomingMessage, response: ServerResponse): void {
    const page = this.read('index.html')?.body.toString('utf8');
    if (!page) {
      response.writeHead(503, { 'content-type': 'text/plain' });
      response.end('The app is not built: npm run build');
      return;
    }
    response.writeHead(200, {
      'content-type': TYPES['.html'],
      'cache-control': 'no-cache',
      'content-security-policy': `${POLICY}; connect-src 'self' blob: data: ${assistantOrigin(request)}`,
    });
    response.end(below ? page.replace('<base href="/"', '<base href="/kv/"') : page);
  }

  private write(file: File, request: IncomingMessage, response: ServerResponse, caching: string) {
    const headers = {
      'cache-control': caching,
      etag: file.tag,
      vary: 'accept-encoding',
    };
    if (request.headers['if-none-match'] === file.tag) {
      response.writeHead(304, headers).end();
      return;
    }
    const packed = takesPacked(request) ? file.packed : undefined;
    response.writeHead(200, {
      ...headers,
      'content-type': file.type,
      ...(packed && { 'content-encoding': 'br' }),
    });
    response.end(packed ?? file.body);
  }

  private read(name: string): File | undefined {
    const filePath = join(this.folder, normalize(`/${name}`));
    if (!existsSync(filePath)) return undefined;
    const { mtimeMs, size } = statSync(filePath);
    if (!statSync(filePath).isFile()) return undefined;
    const known = this.files.get(filePath);
    if (known?.changed === mtimeMs) return known;
    const type = TYPES[extname(filePath)] ?? 'application/octet-stream';
    const body = readFileSync(filePath);
    const packed = isWorthPacking(type, size)
      ? (readPacked(filePath, mtimeMs) ?? pack(body))
      : undefined;
    const tag = `"${createHash('sha1').update(body).digest('base64url')}"`;
    const file = { type, body, packed, tag, changed: mtimeMs };
    this.files.set(filePath, file);
    return file;
  }
}

/** Returns how long browsers may keep a file without asking for it again. */
function cachingOf(name: string): string {
  // The hash in the name changes with the file.
  if (/^(media\/)?[^/]+-[\w-]{8}\.\w+$/.test(name)) return 'public, max-age=31536000, immutable';
  // Icons and pictures also have to appear without a connection.
  return name.startsWith('assets/gfx/') ? 'public, max-age=86400' : 'no-cache';
}

/** Returns the compressed file that the build made, unless the file has changed since. */
function readPacked(filePath: string, changed: number): Buffer | undefined {
  const packed = `${filePath}.br`;
  return existsSync(packed) && statSync(packed).mtimeMs >= changed
    ? readFileSync(packed)
    : undefined;
}

/**
 * Whether a picture, script or action was requested. If it doesn't exist, the reply must not be the
 * app's page.
 */
function isFileRequest(name: string, request: IncomingMessage): boolean {
  if (request.method !== 'GET') return true;
  if (name.startsWith('assets/')) return true;
  if (String(request.headers.accept ?? '').includes('text/html')) return false;
  return extname(name) in TYPES || /\.(do|jsp)$/.test(name);
}
