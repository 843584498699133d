import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ChunkErrorHandler } from './chunk-error-handler';
import { ToastService } from './toast.service';

const presentToast = vi.fn(() => Promise.resolve());
const print = vi.fn();
let handler: ChunkErrorHandler;
let reload: ReturnType<typeof vi.spyOn>;
const missing = (part: string) =>
  new TypeError(`Failed to fetch dynamically imported module: /chunk-${part}.js`);

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.spyOn(console, 'error').mockImplementation(print);
  vi.clearAllMocks();
  sessionStorage.clear();
  const providers = [{ provide: ToastService, useValue: { presentToast } }];
  handler = TestBed.configureTestingModule({ providers }).inject(ChunkErrorHandler);
  reload = vi.spyOn(handler, 'reload').mockImplementation(() => undefined);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('loads the page anew for a missing part, once a minute for each part', () => {
  const reloads = [missing('A'), missing('A'), missing('B'), missing('B')].map((error) => {
    handler.handleError(error);
    return reload.mock.calls.length;
  });
  expect(reloads).toEqual([1, 1, 2, 2]);
  expect(presentToast).toHaveBeenCalledTimes(2);
  vi.setSystemTime(Date.now() + 61_000);
  handler.handleError(missing('A'));
  expect(reload).toHaveBeenCalledTimes(3);
});

it('keeps the pages that still work while there is no network', () => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  handler.handleError(missing('A'));
  expect(reload).not.toHaveBeenCalled();
  expect(presentToast).toHaveBeenCalled();
});

it('reloads nothing where the browser forbids to remember it', () => {
  vi.spyOn(window, 'sessionStorage', 'get').mockImplementation(() => {
    throw new DOMException('', 'SecurityError');
  });
  handler.handleError(missing('A'));
  expect(reload).not.toHaveBeenCalled();
  expect(presentToast).toHaveBeenCalled();
});

it('only writes down other errors, without the secrets of an address', () => {
  const url = '/Login.do?password=s3cret';
  handler.handleError(new HttpErrorResponse({ status: 500, url }));
  handler.handleError(new Error('Oh'));
  expect(reload).not.toHaveBeenCalled();
  expect(print).toHaveBeenCalledTimes(2);
  expect(JSON.stringify(print.mock.calls)).not.toContain('s3cret');
});
