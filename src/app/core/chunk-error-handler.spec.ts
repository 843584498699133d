import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, type MockInstance, vi } from 'vitest';
import { ChunkErrorHandler } from './chunk-error-handler';
import { ALL_LOADED } from './import-part';
import { ToastService } from './toast.service';

const presentToast = vi.fn(() => Promise.resolve());
const takeBack = vi.fn();
const offer = vi.fn(() => Promise.resolve(false));
const print = vi.fn();
let handler: ChunkErrorHandler;
let reload: MockInstance<() => void>;
const missing = (part: string) =>
  new TypeError(`Failed to fetch dynamically imported module: /chunk-${part}`);

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.spyOn(console, 'error').mockImplementation(print);
  vi.clearAllMocks();
  sessionStorage.clear();
  const providers = [{ provide: ToastService, useValue: { presentToast, offer, takeBack } }];
  handler = TestBed.configureTestingModule({ providers }).inject(ChunkErrorHandler);
  reload = vi.spyOn(handler, 'reload').mockImplementation(() => undefined);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/** Sets the server's reply to a request for the app's own page. */
const serve = (reply: () => Promise<Response>) => vi.stubGlobal('fetch', vi.fn(reply));
const ownPage = async () => new Response('<app-root></app-root>');

async function report(part: string): Promise<void> {
  const answers = () => [presentToast, offer, reload].flatMap(({ mock }) => mock.calls).length;
  const before = answers();
  handler.handleError(missing(part));
  await vi.waitFor(() => expect(answers()).toBe(before + 1));
}

it('reloads the page if a part of the app is missing, once a minute for each part', async () => {
  serve(ownPage);
  const reloads: number[] = [];
  for (const part of ['A.js', 'A.js?1', 'B.js', 'B.js']) {
    await report(part);
    reloads.push(reload.mock.calls.length);
  }
  expect(reloads).toEqual([1, 1, 2, 2]);
  vi.setSystemTime(Date.now() + 61_000);
  await report('A.js');
  expect(reload).toHaveBeenCalledTimes(3);
  // Safari's words when the server sends the app's page instead of a part.
  handler.handleError(new TypeError("'text/html' is not a valid JavaScript MIME type."));
  await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(4));
});

it('leaves the reload to the user if it would stop an upload', async () => {
  serve(ownPage);
  const hold = (event: Event) => event.preventDefault();
  addEventListener('beforeunload', hold);
  handler.handleError(missing('A'));
  await vi.waitFor(() => expect(offer).toHaveBeenCalled());
  removeEventListener('beforeunload', hold);
  expect([reload.mock.calls, presentToast.mock.calls]).toEqual([[], []]);
  await report('A');
  expect(reload).toHaveBeenCalled();
});

it('keeps the page if the server still has the same version, and offers to reload it until all has loaded', async () => {
  const main = document.head.appendChild(document.createElement('script'));
  main.type = 'text/plain';
  main.setAttribute('src', 'main-1.js');
  serve(async () => new Response('<app-root></app-root><script src="main-1.js"></script>'));
  await report('A');
  main.remove();
  expect([reload.mock.calls.length, offer.mock.calls.length]).toEqual([0, 1]);
  dispatchEvent(new Event(ALL_LOADED));
  expect(takeBack).toHaveBeenCalledWith(...offer.mock.calls[0].slice(-1));
});

it.each([
  ['no network', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['the sign-in page of a network', async () => new Response('<h1>Free Wi-Fi</h1>')],
  ['a server that fails', async () => new Response('<app-root>', { status: 503 })],
])('does not reload the page if there is %s', async (_, reply) => {
  serve(reply);
  await report('A');
  expect(reload).not.toHaveBeenCalled();
  serve(ownPage);
  await report('A');
  expect(reload).toHaveBeenCalled();
});

it('does not reload the page while the user leaves it, but does so if they stay', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'performance'] });
  const fetched = vi.fn(ownPage);
  serve(fetched);
  dispatchEvent(new Event('beforeunload'));
  handler.handleError(missing('A'));
  await vi.advanceTimersByTimeAsync(9000);
  expect(fetched).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(reload).toHaveBeenCalled();
});

it("does not reload the page if the browser can't store that it did", async () => {
  serve(ownPage);
  vi.spyOn(window, 'sessionStorage', 'get').mockImplementation(() => {
    throw new DOMException('', 'SecurityError');
  });
  await report('A');
  expect(reload).not.toHaveBeenCalled();
});

it('only logs other errors, without the secrets in addresses', () => {
  const url = '/Login.do?password=s3cret';
  const fetched = vi.fn(ownPage);
  serve(fetched);
  handler.handleError(new HttpErrorResponse({ status: 500, url }));
  handler.handleError(new Error('Oh'));
  // A missing part would be looked up at once.
  expect(fetched).not.toHaveBeenCalled();
  expect(print).toHaveBeenCalledTimes(2);
  expect(JSON.stringify(print.mock.calls)).not.toContain('s3cret');
});
