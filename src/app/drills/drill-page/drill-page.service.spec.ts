import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { FakeServer } from '../../../testing/fake-server';
import { FeedbackService } from '../../core/diagnostics/feedback.service';
import type { IDrill } from '../../core/records/drill';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import type { RelatedContent } from '../../item/related/related-content.service';
import { DrillPageService, type OpenedDrill } from './drill-page.service';

const sendFeedback = vi.fn(async () => undefined);
let server: FakeServer;
let pages: DrillPageService;

beforeEach(() => {
  sendFeedback.mockClear();
  server = new FakeServer();
  const ids: Record<string, number> = { Hockey: 1001 };
  TestBed.configureTestingModule({
    providers: [
      server.providers(),
      { provide: FeedbackService, useValue: { sendFeedback } },
      {
        provide: SportDefinitionsService,
        useValue: { getSportCodeId: (name: string) => ids[name] },
      },
    ],
  });
  pages = TestBed.inject(DrillPageService);
});

const PATH = 'drills/Hockey/passing/gates-H12.jsp';
const opened = (more: object = {}): OpenedDrill => ({
  practiceVariantId: 7,
  pracTitle: 'Gates',
  pageHref: PATH,
  ...more,
});
const asked = () =>
  server.asked().map((url) => url.replace(/^https?:\/\/[^/]+\/+/, '').split('&')[0]);

describe('loading a drill', () => {
  it('adds the reply to the record that opened the page', async () => {
    server.on(PATH, {
      practiceVariantId: 7,
      pageHref: 'other',
      pracDescription: '&amp;lt;p&amp;gt;Pass&lt;/p&gt;',
      sportName: 'Hockey',
      hasMp4: 'True',
      hasSvg: 'true',
    });
    expect(await pages.load(opened({ rating: 4 }))).toMatchObject({
      pracTitle: 'Gates',
      rating: 4,
      pageHref: PATH,
      pracDescription: '<p>Pass</p>',
      pVId: '7',
      sportCodeId: 1001,
      hasMp4: false,
      hasSvg: true,
    });
    expect(server.requests[0].urlWithParams).toContain('dec=dirDrill');
  });

  it.each<[string, object, string[]]>([
    ['its address', { linkHref: 'drills/x.jsp' }, [`${PATH}?dec=dirDrill`]],
    [
      'the other address',
      { pageHref: 'gates', linkHref: 'drills/x.jsp' },
      ['drills/x.jsp?dec=dirDrill'],
    ],
    ['its code', { pageHref: '', oldPracticeCode: 'H9' }, ['drills/FindDrill.do?opc=H9']],
    [
      'the code of a plan',
      { pageHref: '', practice: { oldPracticeCode: 'H8' } },
      ['drills/FindDrill.do?opc=H8'],
    ],
    ['nothing', { pageHref: '' }, []],
  ])('requests the drill by %s', async (_by, record, addresses) => {
    server.on('', { practiceVariantId: 7 });
    const drill = await pages.load(opened(record));
    expect(asked()).toEqual(addresses);
    expect(!!drill).toBe(addresses.length > 0);
  });

  it('knows the id for comments and ratings if a record has it only under its old name', async () => {
    server.on(PATH, { setup: 'Four cones' });
    const record = { pVId: '7', pageHref: PATH } as OpenedDrill;
    expect(await pages.load(record)).toMatchObject({ practiceVariantId: 7 });
  });

  it('requests a drill only once, until its list is loaded again', async () => {
    server.on(PATH, { setup: 'Four cones' });
    const record = opened();
    const drill = await pages.load(record);
    expect(await pages.load(record)).toBe(drill);
    await pages.load({ ...record });
    expect(server.requests).toHaveLength(2);
  });

  it("looks the drill up by the code in its address if the page can't be loaded", async () => {
    server.on('FindDrill.do', [{ practiceVariantId: 7, setup: 'Four cones' }]);
    expect(await pages.load(opened())).toMatchObject({ setup: 'Four cones', pracTitle: 'Gates' });
    expect(asked()).toEqual([`${PATH}?dec=dirDrill`, 'drills/FindDrill.do?opc=H12']);
  });

  it("searches for a drill whose page is empty, and reports it if it isn't found", async () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => undefined);
    server.on(PATH, '').on('FindDrill.do', []);
    expect(await pages.load(opened({ oldPracticeCode: 'H12' }))).toBeNull();
    expect(server.requests[1]).toMatchObject({ method: 'POST', body: 'opc=H12&dec=none' });
    expect(sendFeedback).toHaveBeenCalledWith('catch 404 and find', 'could not findH12');
    expect(error).toHaveBeenCalledWith('Could not find drill H12');
    server.on('FindDrill.do', [{ setup: 'Found' }]);
    expect(await pages.load(opened({ oldPracticeCode: 'H12' }))).toMatchObject({ setup: 'Found' });
    error.mockRestore();
  });

  it.each<[string, object, Partial<IDrill>]>([
    ['one with a drill', { data: { practiceVariantId: 7, setup: 'Hit' } }, { setup: 'Hit' }],
    ['one without a drill', {}, {}],
  ])('adds the reply to the drill inside another record: %s', async (_case, hit, expected) => {
    server.on(PATH, { rating: 3 });
    const record = { pageHref: PATH, ...hit } as OpenedDrill;
    expect(await pages.load(record)).toMatchObject({
      rating: 3,
      pageHref: PATH,
      ...expected,
    });
  });

  it("keeps the record if the reply is an empty list, and returns undefined if it isn't JSON", async () => {
    server.on(PATH, []);
    expect(await pages.load(opened())).toMatchObject({ pracTitle: 'Gates' });
    server.on(PATH, 'Sorry');
    expect(await pages.load(opened())).toBeUndefined();
  });
});

describe('loading related content', () => {
  const DAY = 86_400_000;
  const file = (days: number) => ({
    cachedTimestamp: Date.now() - days * DAY,
    drills: [{ pVId: 1 }],
  });
  const live = { drills: [{ pVId: 2 }] };

  it.each<[string, object, number[][]]>([
    ['a fresh file', { body: file(13.9) }, [[1]]],
    ['an old file', { body: file(14) }, [[1], [2]]],
    ['a file that was never built', { status: 500 }, [[2]]],
    ['a file that is out of reach', { status: 404 }, [[]]],
    ['a file that is no data', { body: 'Sorry' }, [[]]],
  ])('shows the right lists for %s', async (_case, reply, expected) => {
    server.answer('jsonImport.jsp', () => reply).on('RelatedContent.do', live);
    const shown: RelatedContent[] = [];
    const drill = { ...opened(), sportCodeId: 1001 };
    await pages.loadRelated(drill, (content) => shown.push(content));
    const ids = shown.map(({ drills = [] }) => drills.map(({ pVId }) => pVId));
    expect(ids).toEqual(expected);
  });

  it("sends the drill's id and language", async () => {
    server.on('RelatedContent.do', live);
    await pages.fetchRelated({ ...opened(), pVId: '8', sportCodeId: 1001, languageCode: 'nl' });
    expect(decodeURIComponent(server.requests[0].urlWithParams)).toContain(
      'scId=1001&pvId=8&options={"sessions":true,"drills":true, "questions": true}&limit=4&lc=nl',
    );
  });
});
