/*
 * Checks how the defaults, the deployment's JSON and the production flag combine in the values
 * that are read, and how feed text becomes records. Both tests that read values stub the global
 * fetch first, so they send no request.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { ENVIRONMENT } from '../core/environment';
import { DeveloperValuesService, feedRecords } from './developer-values.service';

afterEach(() => vi.unstubAllGlobals());

const testAccount = { userName: 'a', password: 'b', name: 'A' };

it.each([
  ['development', false, testAccount],
  ['production', true, undefined],
])('a %s build gets this test account: %j', async (_build, production, known) => {
  // The reply has a plan but no drawing, so 5 must replace the default while 9,688,349 stays.
  const reply = { ok: true, json: async () => ({ plan: 5, testAccount }) };
  vi.stubGlobal('fetch', async () => reply);
  const environment = { production, appName: 'kestrova' };
  TestBed.configureTestingModule({ providers: [{ provide: ENVIRONMENT, useValue: environment }] });
  const values = await TestBed.inject(DeveloperValuesService).read();
  expect([values.plan, values.drawing, values.testAccount]).toEqual([5, 9_688_349, known]);
});

// The stubbed reply is ok, but its HTML makes json() reject, which must count as no values.
it('uses default values if the deployment provides none', async () => {
  // Servers answer unknown addresses with the app's own page.
  vi.stubGlobal('fetch', async () => new Response('<!doctype html>'));
  expect(await TestBed.inject(DeveloperValuesService).read()).toMatchObject({ plan: 17_088_554 });
});

it.each([
  ['{"content":{"id":1}},{"content":{"id":2}}', 2],
  ['', 0],
  ['alert(1)', 0],
])('parses the feed %j into %s records', (text, count) =>
  expect(feedRecords(text)).toHaveLength(count),
);
