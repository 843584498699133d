/*
 * These tests run a real local server and talk to it over HTTP, much as the app would, to check
 * the drill library, ratings, comments, favourites, viewing history and clipboards. A test signs
 * in through the session route, gets back a function bound to that session, and reads the JSON or
 * plain text that the actions return. One server serves the whole run, while its store is reset
 * before each test, so what one test writes is gone in the next. Some checks read the store
 * directly, because the test and the server share one process. Expected account ids, titles and
 * counts come from the sample data.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { accountById } from '../samples/accounts.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { drills, drillsIn, toListRecord, pageOf, toRecentRecord } from './library.ts';

let server: LocalServer;
// The `void` discards the value of the assignment, so the hook returns nothing but a promise that
// Vitest waits for. The port is known only after that, which is why addresses are built from
// `server.origin` inside the functions.
beforeAll(async () => void (server = await startLocalServer({ app: '.' })));
beforeEach(() => server.store.reset());
afterAll(() => server.close());

/** Signs a sample user in and returns a function that calls actions as that user. */
async function as(user: string) {
  // The session route expects the full address of the account, so tests pass just the part before
  // the "@".
  const order = {
    method: 'POST',
    body: JSON.stringify({ user: `${user}@kestrova.test`, do: 'open' }),
  };
  const { kvJSession } = await (await fetch(`${server.origin}/local/session`, order)).json();
  return async (action: string, query = '', init?: RequestInit) => {
    // The session travels in the path, before the query, and not in a cookie. Calls by several
    // users can therefore be mixed in one test without disturbing each other.
    const address = `${server.origin}/drills/${action};jsessionid=${kvJSession}?${query}`;
    // The reply is returned as text, because actions answer with JSON, with a bare word such as
    // "error", or with nothing. Tests that expect JSON parse it themselves.
    return (await fetch(address, init)).text();
  };
}

const folder = 'Hockey/passing-and-receiving';
type Ask = Awaited<ReturnType<typeof as>>;
/**
 * Reads the list again on each call, so a test can compare a drill's rating and count before and
 * after a change. It depends on the category not being empty.
 */
const firstDrill = async (ask: Ask) =>
  JSON.parse(await ask(`${folder}/jsonIndex.jsp`)).practices[0];

it('finds a drill in its category, by its page and by its code', async () => {
  const ask = await as('coach');
  expect(await ask('Hockey/catJSON.js')).toMatch(/"catFolder":"passing-and-receiving"/);
  const { linkHref, oldPracticeCode, pracTitle } = await firstDrill(ask);
  // `linkHref` already begins with "drills/", which `ask` puts in front of the action too, so it
  // is cut off here. With `dec=dirDrill` the address answers with the drill's data; without it,
  // the redirect test below gets a 302.
  const page = JSON.parse(await ask(linkHref.replace('drills/', ''), 'dec=dirDrill'));
  // The list keeps a sorting number in its title and the page drops it, so the two are equal here
  // because this drill's title has no such number.
  expect([page.practiceTitle, page.oldPracticeCode]).toEqual([pracTitle, oldPracticeCode]);
  expect(JSON.parse(await ask('FindDrill.do', `opc=${oldPracticeCode}`)).practiceTitle).toBe(
    pracTitle,
  );
  // For an unknown code, a POST answers with an empty JSON list. The test of withdrawn drills
  // below shows that a GET answers with an empty text instead.
  expect(await ask('FindDrill.do', 'opc=none', { method: 'POST' })).toBe('[]');
});

it('redirects a shared link to the drill in the app', async () => {
  const { linkHref } = await firstDrill(await as('coach'));
  const link = `${server.origin}/${linkHref}`;
  // Without `manual`, fetch would follow the redirect and the test would see the app's page
  // instead of the 302 and its location.
  const visit = await fetch(link, { redirect: 'manual' });
  expect([visit.status, visit.headers.get('location')]).toEqual([302, `/app/${linkHref}`]);
  // This request carries no session, so the data address answers with a text that points to the
  // login page.
  expect(await (await fetch(`${link}?dec=dirDrill`)).text()).toContain('pleaseLogin.jsp');
});

describe('ratings', () => {
  it('change the average that all users see', async () => {
    const [coach, colleague] = [await as('coach'), await as('colleague')];
    const { practiceVariantId: id, ratingCount } = await firstDrill(coach);
    // The same user rates twice. The second score replaces the first, so the count below grows by
    // one and not by two, and a colleague's session sees the same result.
    await coach('RateDrill.do', `pvId=${id}&rating=1`);
    await coach('RateDrill.do', `pvId=${id}&rating=5`);
    const { rating, ratingCount: after } = await firstDrill(colleague);
    expect(after).toBe(ratingCount + 1);
    expect(rating).toBeGreaterThan(4);
    // Six is above the highest score and is refused, whereas the five above was accepted.
    expect(await coach('RateDrill.do', `pvId=${id}&rating=6`)).toBe('error');
  });

  it('can be changed for another user only by senior staff, and deleted by all staff', async () => {
    const [coach, editor, chief] = [await as('coach'), await as('editor'), await as('staff')];
    const { practiceVariantId: id, ratingCount } = await firstDrill(coach);
    const own = JSON.parse(await coach('RateDrill.do', `pvId=${id}&rating=1`));
    // A record made by rating alone holds -1 as its favourite time, which means that the drill is
    // no favourite.
    expect(own.favouriteTimestamp).toBe(-1);
    // Account 4101 is the coach's own. The coach is refused all the same, because naming an
    // account with `uaId` needs senior rights whoever it belongs to. The editor is staff but not
    // senior, and is refused too.
    const other = `pvId=${id}&uaId=4101&rating=4`;
    expect(await coach('RateDrill.do', other)).toBe('error');
    expect(await editor('RateDrill.do', other)).toBe('error');
    expect(JSON.parse(await chief('RateDrill.do', other)).rating).toBe(4);
    // This must come before the deletion: the favourite sits in the same record as the rating, and
    // the checks below need a record that has both.
    await coach('AddToFavourites.do', `pvId=${id}`);
    const unwanted = `pvrId=${own.practiceVariantRatingId}`;
    expect(await coach('DeleteDrillRating.do', unwanted)).toBe('error');
    // The id taken from the coach's first rating is still valid, since the correction by senior
    // staff changed that record and made no new one.
    expect(await editor('DeleteDrillRating.do', unwanted)).toBe('success');
    // The record still exists as a favourite, but with zero stars it no longer counts towards the
    // drill's ratings.
    expect((await firstDrill(coach)).ratingCount).toBe(ratingCount);
    const { drills } = JSON.parse(await coach('UsersFavourites.do', 'scId=1001'));
    const favourite = drills.find(
      (drill: { practiceVariantId: number }) => drill.practiceVariantId === id,
    );
    expect(favourite.userRating).toMatchObject({ rating: 0, commentText: '' });
    expect(favourite.userRating.favouriteTimestamp).toBeGreaterThan(0);
  });
});

it('lists a drill of the warm-up bank among the favourites', async () => {
  const coach = await as('coach');
  // Drills of the warm-up bank lie in a list of their own, so this checks that favourites are
  // looked up there as well. The expected array has one entry, and `toMatchObject` also compares
  // the length of arrays.
  await coach('AddToFavourites.do', 'pvId=40001');
  const { drills } = JSON.parse(await coach('UsersFavourites.do', 'scId=1020'));
  expect(drills).toMatchObject([{ practiceVariantId: 40_001 }]);
});

it('keeps replies and reports when a comment is edited, and lets only staff clear reports and delete comments', async () => {
  const [coach, colleague, staff] = [await as('coach'), await as('colleague'), await as('staff')];
  const { practiceVariantId: id } = await firstDrill(coach);
  // Finds the coach's entry, account 4101, in the drill's public list. It gives undefined once the
  // entry has left that list, which the last check relies on.
  const own = async () =>
    JSON.parse(await coach('GetPracticeRatings.do', `pvId=${id}`)).find(
      ({ userAccount }: { userAccount: { userAccountId: number } }) =>
        userAccount.userAccountId === 4101,
    );
  // The text must be encoded: a raw "&" in "Worked & fun?" would end the parameter and cut the
  // comment short.
  const write = (text: string) =>
    coach('SaveDrillComment.do', `pvId=${id}&comment=${encodeURIComponent(text)}`);
  await write('Worked & fun?');
  // These ids are read before the edit and used after it, so the test also proves that editing
  // keeps the same comment.
  const { practiceVariantRatingId, comment } = await own();
  await colleague('ReplyToDrillComment.do', `pvrId=${practiceVariantRatingId}&comment=Yes`);
  await write('Worked, and fun');
  await colleague(
    'ReportComment.do',
    `commentId=${comment.commentId}&inappropriateFlag=true&duplicateFlag=false`,
  );
  expect(await own()).toMatchObject({
    commentText: 'Worked, and fun',
    comment: {
      replies: [{ comment: 'Yes', user: { userAccountId: 4102 } }],
      flaggedInappropriate: true,
      flaggedDuplicate: false,
    },
  });
  // The order matters, as the flags have to be cleared while the comment still exists. For each
  // action the refused attempt comes first, so that the later success shows it had changed
  // nothing.
  for (const action of ['ClearReportFlags.do', 'DeleteComment.do']) {
    expect(await coach(action, `commentId=${comment.commentId}`)).toBe('error');
    expect(await staff(action, `commentId=${comment.commentId}`)).toBe('success');
  }
  // The coach gave no stars, so without the comment nothing is left to list.
  expect(await own()).toBeUndefined();
});

it('lists the newest comment first, even if its writer has rated the drill long before', async () => {
  const [coach, colleague] = [await as('coach'), await as('colleague')];
  const { practiceVariantId: id } = await firstDrill(coach);
  // The coach's rating is older than both comments. If the list were sorted by the time of the
  // rating, the coach's later comment "Two" could land below "One".
  await coach('RateDrill.do', `pvId=${id}&rating=4`);
  for (const [ask, text] of [
    [colleague, 'One'],
    [coach, 'Two'],
  ] as const)
    await ask('SaveDrillComment.do', `pvId=${id}&comment=${text}`);
  const list = JSON.parse(await coach('GetPracticeRatings.do', `pvId=${id}`));
  expect(list[0].commentText).toBe('Two');
});

it('finds a drill without a page only by its code, and a withdrawn drill not at all', async () => {
  const ask = await as('coach');
  const { practices } = JSON.parse(await ask('iceHockey/skating-and-team-play/jsonIndex.jsp'));
  // Returns the text of the drill's page, whether a GET finds its code, and whether a POST does.
  // The drill must be in the category's list, or reading `linkHref` would throw, so both drills
  // here are still listed.
  const find = async (code: string) => [
    await ask(
      practices
        .find((one: { oldPracticeCode: string }) => one.oldPracticeCode === code)
        .linkHref.replace('drills/', ''),
      'dec=dirDrill',
    ),
    (await ask('FindDrill.do', `opc=${code}`)).length > 0,
    (await ask('FindDrill.do', `opc=${code}`, { method: 'POST' })) !== '[]',
  ];
  // Both pages are empty, and the code search tells the cases apart: I29003 is found by it, while
  // the withdrawn I29005 is not.
  expect(await find('I29003')).toEqual(['', true, true]);
  expect(await find('I29005')).toEqual(['', false, false]);
});

it('lists recently viewed drills, newest first and each drill once', async () => {
  const ask = await as('coach');
  const seen = async () =>
    JSON.parse(await ask('JustViewed.do', 'sports[0]=1001&langCode=en&limit=3'));
  const { practiceVariantId: id, pracTitle } = await firstDrill(ask);
  const before = await seen();
  // The log address names the viewer by this id and not by a session, so the test takes it from
  // the store.
  const viewer = accountById(server.store, 4101)?.user['userLogBeanId'];
  // The neighbouring drill is logged first and the known one second. As the known drill already
  // heads the list, it has to move back to the top without leaving its old entry behind.
  await fetch(`${server.origin}/AddLogEvent.do?u=${viewer}&t=prac&practiceId=${id + 1}&dec=none`);
  await fetch(`${server.origin}/AddLogEvent.do?u=${viewer}&t=prac&practiceId=${id}&dec=none`);
  const titles = (await seen()).map(({ title }: { title: string }) => title);
  expect(before[0].title).toBe(pracTitle);
  // With a limit of three, the old second entry ends up third: the first drill is merged with its
  // new view, and the neighbour takes the second place.
  expect(titles).toEqual([pracTitle, 'Four-Corner Push Passing', before[1].title]);
});

describe('the sample library', () => {
  const sizeOf = (sport: string, category: string) =>
    drillsIn(server.store, sport, category).length;

  it('gives every drill its own id and page, and has long, short and empty categories', () => {
    const all = drills(server.store);
    // A set drops duplicates, so its size equals the number of drills only if no two share a page.
    // The next line does the same for ids. The warm-up bank is not part of this list.
    expect(new Set(all.map((drill) => pageOf(server.store, drill))).size).toBe(all.length);
    expect(new Set(all.map(({ practiceVariantId: id }) => id)).size).toBe(all.length);
    expect(sizeOf('Hockey', 'passing-and-receiving')).toBeGreaterThanOrEqual(25);
    expect([
      sizeOf('Hockey', 'indoor-hockey'),
      sizeOf('Swimming', 'front-crawl'),
      sizeOf('Agility', 'warm-up-bank'),
    ]).toEqual([0, 10, 300]);
    const corners = drillsIn(server.store, 'Hockey', 'penalty-corners');
    expect(corners.map((drill) => toListRecord(server.store, drill).rating)).toEqual([4, 5, 4]);
  });

  it('contains the featured drills that are built into the app', async () => {
    // A `string` type keeps the compiler from checking the app's file with the server's settings.
    const path: string = '../../src/app/drills/recent/top-drills.ts';
    const { topDrills } = await import(path);
    // The app's own file must be kept in step with the drills marked as featured here.
    // `lastViewed` is left empty because it is not compared.
    const own = drills(server.store)
      .filter(({ featured }) => featured)
      .map((drill) => toRecentRecord(server.store, drill, ''));
    // Joins just the fields that must agree, so ratings and dates may differ. Sorting the joined
    // texts makes the order of the two lists irrelevant.
    const known = ({ title, category, fileName, fileType, practiceUrl }: (typeof own)[number]) =>
      [title, category, fileName, fileType, practiceUrl].join();
    expect(topDrills.map(known).sort()).toEqual(own.map(known).sort());
  });
});

describe('a clipboard', () => {
  // Sends a plan as the app's form does, with the JSON in one field. A reply that does not begin
  // with "{" is a message such as "planner error" and is returned as it is, so tests can compare
  // it.
  const save = (ask: Ask, plan: object) => {
    const body = `planner=${encodeURIComponent(JSON.stringify(plan))}&userClipboard=true`;
    const headers = { 'content-type': 'application/x-www-form-urlencoded' };
    return ask('Planner/Save.do', '', { method: 'POST', body, headers }).then((reply) =>
      reply.startsWith('{') ? JSON.parse(reply) : reply,
    );
  };
  // An id of -1 marks an entry that has not been saved yet; the server gives it a real one. `more`
  // comes last, so it can override any default.
  const entry = (id: number, more = {}) => ({
    sessionPracticeId: -1,
    orderIndex: 0,
    practiceVariant: { practiceVariantId: id },
    ...more,
  });

  it('keeps drills that another device added, and drops deleted ones', async () => {
    const ask = await as('newcomer');
    const { practiceVariantId: id, pracTitle } = await firstDrill(ask);
    const first = await save(ask, { sessionEntityId: -1, sessionPractices: [entry(id)] });
    expect(first.sessionPractices[0].practiceVariant.practice.practiceDetail.practiceName).toBe(
      pracTitle,
    );
    const { sessionEntityId } = first;
    // This plays the first device, which adds the same drill a second time. The second entry gets
    // an id that the save further down does not know.
    await save(ask, {
      sessionEntityId,
      sessionPractices: [...first.sessionPractices, entry(id, { orderIndex: 1 })],
    });
    const known = { ...first.sessionPractices[0], deleted: true };
    // The second device knows only the first entry and marks it as deleted. It also sends an entry
    // that was added and deleted before it was ever saved, which must not be stored.
    const last = await save(ask, {
      sessionEntityId,
      sessionPractices: [known, entry(id, { deleted: true })],
    });
    expect(last.sessionPractices).toHaveLength(1);
    expect(last.sessionPractices[0].sessionPracticeId).not.toBe(known.sessionPracticeId);
    // `first` still contains the deleted entry without a mark. Saving this old copy must neither
    // bring that entry back nor remove the newer one.
    const { sessionPractices } = await save(ask, { ...first, title: 'From an older copy' });
    expect(sessionPractices).toEqual(last.sessionPractices);
  });

  it('is neither overwritten nor deleted after another device has turned it into a plan', async () => {
    const ask = await as('newcomer');
    const { sessionEntityId } = await save(ask, { sessionEntityId: -1 });
    const sections = [{ sessionSectionId: -1, title: 'Warm-up' }];
    // This save has an id and sections, and the later one with the template leaves the sections
    // out. The final check finds both, so a field that is missing from a save keeps its stored
    // value.
    await save(ask, { sessionEntityId, sections });
    await ask('ClearClipboard.do');
    await save(ask, { sessionEntityId, template: 'simpleKVPortrait' });
    // Once the template is stored, a clipboard save that does not name it is refused, so a device
    // with an outdated clipboard cannot rename the plan.
    expect(await save(ask, { sessionEntityId, title: 'Clipboard' })).toBe('planner error');
    const plan = JSON.parse(await ask('Planner/Open.do', `seId=${sessionEntityId}`));
    expect(plan).toMatchObject({ template: 'simpleKVPortrait', sections: [{ title: 'Warm-up' }] });
  });

  it('can be opened and saved only by its owner', async () => {
    const { sessionEntityId } = await save(await as('newcomer'), { sessionEntityId: -1 });
    const other = await as('colleague');
    expect(await other('Planner/Open.do', `seId=${sessionEntityId}`)).toBe('planner error');
    expect(await save(other, { sessionEntityId, title: 'Mine' })).toBe('planner error');
  });
});
