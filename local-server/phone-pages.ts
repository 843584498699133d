import type { IncomingMessage, ServerResponse } from 'node:http';

/** The origins of the pages inside the phone apps, to which this server is another host. */
const ORIGINS = ['https://localhost', 'capacitor://localhost'];

export const isPhonePage = (origin = ''): boolean => ORIGINS.includes(origin);

/** Lets the phone apps ask, with their cookies; true when they only asked for leave. */
export function admitPhonePage(request: IncomingMessage, response: ServerResponse): boolean {
  const { origin = '' } = request.headers;
  if (!isPhonePage(origin)) return false;
  response.setHeader('access-control-allow-origin', origin);
  response.setHeader('access-control-allow-credentials', 'true');
  response.setHeader('vary', 'origin');
  if (request.method !== 'OPTIONS') return false;
  response.setHeader('access-control-allow-methods', 'GET, HEAD, POST, PUT, DELETE');
  const headers = request.headers['access-control-request-headers'];
  if (headers) response.setHeader('access-control-allow-headers', headers);
  response.writeHead(204).end();
  return true;
}
