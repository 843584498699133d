/*
 * Tests the feedback mails, the recognition of development pages, the silenced console and the
 * comparison of versions. Before each test, a fake server that accepts feedback and a mocked
 * analytics service are set up for a production build. The console's functions are shared by all
 * tests, so they are put back after each one.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { FakeServer } from '../../../testing/fake-server';
import { AnalyticsService } from '../analytics.service';
import { ENVIRONMENT } from '../environment';
import { HttpFiltersService } from '../http/http-filters.service';
import { ToastService } from '../toast.service';
import { isNewer } from './app-store-update.service';
import { ConsoleService } from './console.service';
import { isDevelopmentPage } from './development.service';
import { FeedbackService } from './feedback.service';

const logEvent = vi.fn();
const own = { log: console.log, error: console.error };
let server: FakeServer;

beforeEach(() => {
  logEvent.mockClear();
  server = new FakeServer().on('EmailForm', 'sent');
  TestBed.configureTestingModule({
    providers: [
      ...server.providers(),
      { provide: ENVIRONMENT, useValue: { production: true, appName: 'kestrova' } },
      { provide: AnalyticsService, useValue: { logEvent } },
      { provide: ToastService, useValue: { presentToast: () => undefined } },
    ],
  });
});
afterEach(() => Object.assign(console, own));

/**
 * Decodes the form in the latest request, so that tests compare the text as it was typed, with its
 * "&", "+" and line break.
 */
const mail = () => new URLSearchParams(String(server.requests.at(-1)?.body));

describe('feedback', () => {
  // The withheld names stand at both levels, three inside the user and one beside it, because they
  // must be dropped at any depth.
  const record = {
    user: {
      userName: 'a@b.test',
      timezoneOffset: 60,
      password: 's3cret',
      usersDirectory: '/u/1',
      uniqueIdentifier: 'unique1',
    },
    kvJSession: 'SESSION1',
  };

  it("is sent in full, without the user's sign-in data", async () => {
    await TestBed.inject(FeedbackService).sendFeedback('Normal', 'a & b + c\nÄ', record);
    await expect.poll(() => server.requests).toHaveLength(1);
    expect(mail().get('subject')).toBe('Kestrova MkII:Feedback - Normal');
    expect(mail().get('Comments')).toBe('a & b + c\nÄ');
    expect(mail().get('timezone')).toBe('60');
    expect(JSON.parse(mail().get('userDetails') ?? '')).toEqual({
      user: { userName: 'a@b.test', timezoneOffset: 60 },
    });
    // Withheld fields are left out while the JSON is written, so the caller's record keeps them.
    expect(record.user.password).toBe('s3cret');
  });

  // The last value is the expected result: true for arrived, false for not arrived, undefined for
  // unknown. An empty answer counts as arrived.
  it.each<[string, object, boolean | undefined]>([
    ['a thank-you', { body: 'sent' }, true],
    ['nothing', { body: '' }, true],
    ['a login page', { body: '<form action="pleaseLogin.jsp">' }, false],
    ['a failure', { status: 500 }, undefined],
  ])('tells whether it arrived, when the server answers with %s', async (_, reply, arrived) => {
    server.answer('EmailForm', () => reply);
    expect(await TestBed.inject(FeedbackService).sendFeedback('Normal', 'a')).toBe(arrived);
  });

  it('is sent automatically for failed requests', async () => {
    // Creating the service subscribes it to the fired feedback. Nothing returns a promise for that
    // mail, so the test polls for the request.
    TestBed.inject(FeedbackService);
    TestBed.inject(HttpFiltersService).fireFeedback('ajaxError Callback', 'Url: /a.do');
    await expect.poll(() => server.requests).toHaveLength(1);
    expect(mail().get('Comments')).toBe('Url: /a.do');
  });

  it('is not sent from a development build, except for the test account', async () => {
    // The override must come before the first inject, which creates the services. Feedback "a"
    // then ends at the development check without a request, while "b" skips that check because of
    // its user name, so one request remains.
    TestBed.overrideProvider(ENVIRONMENT, { useValue: { production: false } });
    const feedback = TestBed.inject(FeedbackService);
    await feedback.sendFeedback('Normal', 'a', record);
    await feedback.sendFeedback('Normal', 'b', { user: { userName: 'testme' } });
    await expect.poll(() => server.requests).toHaveLength(1);
    expect(mail().get('recipient')).toBe('testme');
  });
});

// The second address matches by host and path, the third by its port. Port 4000 alone is not
// enough.
it.each([
  ['https://main.test/kv/app/home', false],
  ['https://main.test/kvII/app/home', true],
  ['http://localhost:9966/app/home', true],
  ['http://localhost:4000/app/home', false],
])('tells whether %s is a development page: %s', (address, expected) => {
  expect(isDevelopmentPage(new URL(address), 'https://main.test')).toBe(expected);
});

describe('the console of a production build', () => {
  const print = vi.fn();

  beforeEach(async () => {
    print.mockClear();
    // The service copies the console's functions when it is created, so the mock must be in place
    // by then. Switching the console on brings back this copy.
    Object.assign(console, { log: print, error: print });
    TestBed.inject(ConsoleService);
    // Silencing waits for the promise of the development check, so the console is still the mock
    // right after the inject.
    await expect.poll(() => console.error).not.toBe(print);
  });

  it('prints nothing, and reports errors without the values in addresses', () => {
    console.log('hello');
    // The first argument names the event and the others are joined with commas. Each query is cut
    // from its "?" up to the next space or double quote, so the apostrophe doesn't end the cut.
    console.error('Save failed', { url: "/a.do?firstName=O'Brien&ea=a%40b.test" }, new Error('Oh'));
    expect(print).not.toHaveBeenCalled();
    expect(logEvent.mock.calls).toEqual([
      [
        'kv_3_24_Save failed',
        { eventAction: '{"url":"/a.do?"}, Error: Oh', eventLabel: 'console.error' },
      ],
    ]);
  });

  it("ignores harmless errors and its own failures, and reports records that it can't read", () => {
    // The ignored texts are searched for in the arguments after the first; here "EmailForm"
    // matches.
    console.error('An error occurred at :', 'https://main.test/servlet/EmailForm: 500');
    expect(logEvent).not.toHaveBeenCalled();
    // This error is printed while a report is being made, so it is dropped. Otherwise there would
    // be a second call.
    logEvent.mockImplementationOnce(() => console.error('analytics', 'failed'));
    const loop: Record<string, unknown> = {};
    // JSON can't hold an object that contains itself. The message of that failure is reported in
    // place of the details.
    loop['self'] = loop;
    console.error('Odd', loop);
    expect(logEvent).toHaveBeenCalledTimes(1);
    expect(logEvent.mock.calls[0][1].eventAction).toContain('circular');
  });

  it('prints again after a developer switches it on', () => {
    const service = TestBed.inject(ConsoleService);
    // The console is already silent here, so the first toggle switches it on.
    expect(service.toggleConsole()).toBe('Console On');
    console.log('hello');
    expect(print).toHaveBeenCalledWith('hello');
    expect(service.toggleConsole()).toBe('Console off');
  });
});

// Missing parts count as 0, which makes 2.9 equal to 2.9.0, and an empty version counts as 0.
it.each([
  ['2.9.16', '2.9.15', true],
  ['3.0.0', '2.9.15', true],
  ['2.10.1', '2.9.15', true],
  ['2.9', '2.9.0', false],
  ['2.9.15', '2.9.15', false],
  ['2.9.14', '2.9.15', false],
  ['', '2.9.15', false],
])('tells whether %s is newer than %s: %s', (version, current, newer) => {
  expect(isNewer(version, current)).toBe(newer);
});
