import { HttpErrorResponse, HttpRequest } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ToastService } from '../toast.service';
import { HttpFiltersService } from './http-filters.service';

const presentToast = vi.fn();
let filters: HttpFiltersService;
let report: string | undefined;

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 0, 5, 12), toFake: ['Date'] });
  presentToast.mockClear();
  const providers = [{ provide: ToastService, useValue: { presentToast } }];
  filters = TestBed.configureTestingModule({ providers }).inject(HttpFiltersService);
  filters.getFiredFeedback().subscribe(({ message }) => (report = message));
});
afterEach(() => vi.useRealTimers());

function fail(url: string, status: number, statusText = 'Oops'): void {
  filters.httpError(
    new HttpRequest('GET', url),
    new HttpErrorResponse({ status, statusText, url }),
  );
}

it.each([
  ['no network', '/a.do', 0, ''],
  ['a redirect', '/a.do', 302, ''],
  ['an invalid token', '/a.do', 498, ''],
  ['a drill that moved', '/old.do?dec=dirDrill', 404, ''],
  ['a question that was deleted', '/drills/OpenQuestion.do?tId=7', 404, ''],
  ['a file that was never built', '/drills/jsonImport.jsp?jsonFile=/a.js', 500, ''],
  ['a server that starts', '/a.do', 503, ''],
  ['the report itself', 'https://main.test/servlet/EmailForm', 500, ''],
])('shows and reports nothing after %s', (_case, url, status, statusText) => {
  fail(url, status, statusText);
  expect(presentToast).not.toHaveBeenCalled();
  expect(report).toBeUndefined();
});

it.each([
  ['Bad Gateway', 502, 'Connection Timeout'],
  // Over HTTP/2.
  ['OK', 502, 'Connection Timeout'],
  ['Proxy Error', 502, 'Connection Error'],
  ['Request forbidden by antivirus', 403, 'Request blocked by anti-virus software'],
])(
  'shows a message for the status text "%s", but sends no report',
  (statusText, status, header) => {
    fail('/GetList.do', status, statusText);
    expect(presentToast.mock.calls.map(([, title]) => title)).toEqual([header]);
    expect(report).toBeUndefined();
  },
);

it('reports any other failure, without the secrets of its address', () => {
  fail('/drills-1/GetDrill.do;jsessionid=AB12?dec=dirDrill&password=s3cret&a=1', 404);
  expect(presentToast).toHaveBeenCalledWith('try again', 'Connection Error');
  expect(report).toContain('Status: 404\nStatus Text: Oops\nMethod Type: GET');
  expect(report).toContain('a=1');
  expect(report).not.toMatch(/s3cret|AB12/);
});

it.each([
  ['22:05:00', false],
  ['23:10:59', false],
  ['22:11:00', true],
  ['21:59:00', true],
])('at %s UTC, shows a message for a failure: %s', (time, judged) => {
  vi.setSystemTime(new Date(`2026-01-05T${time}Z`));
  fail('/GetList.do', 500);
  expect(presentToast.mock.calls.length > 0).toBe(judged);
});

it('reports a failed change, but shows nothing, because its screen does', () => {
  fail('/drills/AddComment.do', 500);
  expect(report).toContain('Status: 500');
  expect(presentToast).not.toHaveBeenCalled();
});
