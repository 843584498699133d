/*
 * Checks through HTTP requests who may see, save and publish plans, when a drawing inside a plan
 * is shown, and how long a plan's texts may be. The tests share one server, whose store is reset
 * before each of them. A test signs people in with `as` and posts actions with the functions it
 * gets back. Where a state can't easily be reached by requests, the test reads or changes the
 * store directly, between one request and the next.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';
import { sessions } from '../sessions.ts';
import { addSketch, sketchById, sketches } from '../sketches/sketch.ts';
import { planById, plans } from './plan-store.ts';

let server: LocalServer;
beforeAll(async () => void (server = await startLocalServer({ app: '.' })));
beforeEach(() => server.store.reset());
afterAll(() => server.close());

type Ask = (action: string, fields?: Record<string, string | number>) => Promise<string>;

/**
 * Signs a test user in and returns a function that posts actions with the cookie of that session.
 * The pupil isn't part of the request: it is written to the stored session, found by the id in the
 * reply. Without `pupilId`, a class session has no pupil signed in. The function returns the text
 * of the reply and ignores the status, so tests must judge by the text.
 */
async function as(user: string, pupilId?: number): Promise<Ask> {
  const order = JSON.stringify({ user: `${user}@kestrova.test`, do: 'open' });
  const opened = await fetch(`${server.origin}/local/session`, { method: 'POST', body: order });
  const { kvJSession } = await opened.json();
  sessions(server.store).find(({ id }) => id === kvJSession)!.pupilId = pupilId;
  return async (action, fields = {}) => {
    const body = new URLSearchParams(
      Object.entries(fields).map(([key, value]) => [key, `${value}`]),
    );
    const headers = { cookie: `JSESSIONID=${kvJSession}` };
    const address = `${server.origin}/drills/${action}`;
    return (await fetch(address, { method: 'POST', headers, body })).text();
  };
}

/**
 * The plan travels as JSON inside a single form field, next to which no other fields are needed.
 */
const planner = (plan: object) => ({ planner: JSON.stringify(plan) });

it("hides each pupil's plans from the class and from the other pupils", async () => {
  // Two pupils of one class account, and the same account before a pupil has signed in.
  const [ada, li, nobody] = [await as('class', 7001), await as('class', 7003), await as('class')];
  const made = JSON.parse(await ada('Planner/Save.do', planner({ title: 'Adas Plan' })));
  const seId: number = made.sessionEntityId;
  const actions: [string, Record<string, string | number>][] = [
    ['Planner/Open.do', { seId }],
    ['Planner/Save.do', planner({ sessionEntityId: seId, title: 'Spoilt' })],
    ['EditSession.do', { seId, jsonOpen: 'true' }],
    ['JSON/Session.do', { seId }],
    ['SportsPlans.do', {}],
    ['Session/Save.do', { seId, title: 'Spoilt' }],
    ['PublishSession.do', { seId }],
    ['MyStuff/MoveSession.do', { seId, mtId: 104_105 }],
    ['MyStuff/DeleteSession.do', { seId }],
  ];
  for (const [action, fields] of actions) {
    for (const other of [li, nobody]) {
      const reply = await other(action, fields);
      // The title would betray a plan that was shown, and "Spoilt" a change that was accepted. The
      // action is given as the message, since the loop would otherwise not tell which one failed.
      expect(reply, action).not.toMatch(/Adas|Spoilt|OPS|deleted|moved/);
    }
  }
  // Harmless replies don't prove that nothing happened, so the stored title is checked too. It
  // would be undefined if one of the requests had deleted the plan.
  expect(planById(server.store, seId)?.title).toBe('Adas Plan');
  expect(await ada('SportsPlans.do')).toContain('Adas Plan');
});

it("refuses to save for a class until a pupil has signed in, and saves a teacher's plans without a pupil", async () => {
  const [nobody, teacher] = [await as('class'), await as('academy')];
  // Only the number is kept, because `savePlan` adds to the very list that `plans` returns.
  const count = plans(server.store).length;
  // The reply is that of a lost session: the app asks the pupil to sign in and sends the plan
  // again.
  expect(await nobody('Planner/Save.do', planner({ title: 'Whose?' }))).toContain('pleaseLogin');
  expect(plans(server.store)).toHaveLength(count);
  const { sessionEntityId } = JSON.parse(
    await teacher('Planner/Save.do', planner({ title: 'Ours' })),
  );
  // A plan saved without a pupil carries the profile id -1.
  expect(planById(server.store, sessionEntityId)?.userProfileId).toBe(-1);
});

it("keeps pupils from changing their class's password and details", async () => {
  const own = { uaId: 4105, userAccountId: 4105, pw: 'mine4now', pw2: 'mine4now', city: 'X' };
  for (const pupil of [await as('class', 7001), await as('class')]) {
    expect(await pupil('UpdateUNP.do', own)).toBe('error');
    expect(await pupil('UpdateBasicUserDetails.do', own)).toBe('error');
  }
  // Another account succeeds with otherwise equal fields, so the refusals above come from who is
  // asking and not from what is sent.
  expect(await (await as('newcomer'))('UpdateUNP.do', { ...own, uaId: 4103 })).toBe('success');
});

/**
 * Returns the smallest plan with a drawing at the deepest level, with one record on each level
 * above it. The records have no ids, so saving treats them as new. The drawing is named by its id
 * alone: if its title turns up in a reply, the server has put it there.
 */
const showing = (customPracticeId: number) => ({
  title: 'Mine',
  sections: [
    {
      practices: [
        {
          columns: [{ notes: [{ sessionPractices: [{ customPractice: { customPracticeId } }] }] }],
        },
      ],
    },
  ],
});

it('shows a drawing in a plan only if the person who added it may see the drawing', async () => {
  const [coach, newcomer] = [await as('coach'), await as('newcomer')];
  // The drawing must not occur in a stored plan, as that plan could give the newcomer another way
  // to see it. The search looks for the digits of the id anywhere in the plan's JSON, so it may
  // pass over a drawing that would do, but not pick one in use.
  const secret = sketches(server.store).find(
    ({ authorId, customPracticeId, privateContent }) =>
      authorId === 4101 &&
      privateContent &&
      !plans(server.store).some((plan) => JSON.stringify(plan).includes(`${customPracticeId}`)),
  )!;
  const { customPracticeId: id, title } = secret;
  expect(await newcomer('Planner/Save.do', planner(showing(id)))).not.toContain(title);
  const shown = await coach('Planner/Save.do', planner(showing(id)));
  expect(shown).toContain(title);
  // People who may see the plan may use its drawings in their own.
  const { sessionEntityId } = JSON.parse(shown);
  planById(server.store, sessionEntityId)!.viewers = [4103];
  expect(await newcomer('Planner/Save.do', planner(showing(id)))).toContain(title);
});

it('shows a drawing in a plan until all who have added it there have lost access to it', async () => {
  const [coach, jonas, maya] = [await as('coach'), await as('jonas'), await as('colleague')];
  const title = 'For the final';
  // The drawing starts out public so that Jonas can add it, and becomes private only after his
  // save.
  const { customPracticeId: cpId } = addSketch(server.store, {
    title,
    authorId: 4101,
    sessionFolderId: 104_101,
    customType: 'CHLK',
    privateContent: false,
  });
  // This entry has no id of its own, so each save that includes it adds another entry for the same
  // drawing.
  const item = { customPractice: { customPracticeId: cpId } };
  // The default id of -1 makes a new plan, because `savePlan` takes ids that aren't above zero as
  // new.
  const save = async (who: Ask, sessionPractices: object[], sessionEntityId = -1) =>
    JSON.parse(
      await who('Planner/Save.do', planner({ sessionEntityId, title: 'Ours', sessionPractices })),
    );
  const { sessionEntityId: seId } = await save(coach, []);
  Object.assign(planById(server.store, seId)!, { editors: [4102, 4111], viewers: [4103] });
  // Counts how often the title appears when a viewer of the plan opens it: two appearances split
  // the text into three pieces, which gives 2.
  const shown = async () =>
    (await (await as('newcomer'))('Planner/Open.do', { seId })).split(title).length - 1;

  const { sessionPractices: byJonas } = await save(jonas, [item], seId);
  sketchById(server.store, cpId)!.privateContent = true;
  expect(await shown()).toBe(0);
  // The entry from Jonas is sent back with its id and stays, while `item` becomes a second one.
  // The coach is the drawing's author and may still see it, so his save makes both entries show
  // it.
  const { sessionPractices: byBoth } = await save(coach, [...byJonas, item], seId);
  expect(await shown()).toBe(2);
  // An editor who sees the drawing only in this plan copies one entry and deletes the others.
  const deleted = byBoth.map((one: object) => ({ ...one, deleted: true }));
  await save(maya, [...deleted, { ...item, sessionPracticeId: -1 }], seId);
  expect(await shown()).toBe(1);
  // Deleting the drawing itself doesn't take it out of the plan where it was already shown.
  await coach('DeleteCustomPractice.do', { cpId });
  expect(await shown()).toBe(1);
});

it("doesn't show a new drawing in a plan that has guessed its id before", async () => {
  const newcomer = await as('newcomer');
  const customPracticeId = 999_999_999;
  const guess = showing(customPracticeId);
  const { sessionEntityId: seId } = JSON.parse(await newcomer('Planner/Save.do', planner(guess)));
  const title = 'For the final';
  // The id is passed in so that the new drawing gets exactly the one that the plan has guessed.
  addSketch(server.store, {
    customPracticeId,
    title,
    authorId: 4101,
    sessionFolderId: 104_101,
    customType: 'CHLK',
  });
  expect(await newcomer('Planner/Open.do', { seId })).not.toContain(title);
  // With the plan's id this save changes the stored plan instead of making another, and it must
  // not turn the guess into access either.
  const again = planner({ ...guess, sessionEntityId: seId });
  expect(await newcomer('Planner/Save.do', again)).not.toContain(title);
});

it('hides a drawing in a plan while it is private, and shows it again once it is public', async () => {
  const newcomer = await as('newcomer');
  const title = 'Shown again';
  const sketch = addSketch(server.store, {
    title,
    authorId: 4101,
    sessionFolderId: 104_101,
    customType: 'CHLK',
  });
  const { customPracticeId } = sketch;
  const saved = await newcomer('Planner/Save.do', planner(showing(customPracticeId)));
  // The entry is kept with nothing but the drawing's id. That reference is what lets the drawing
  // appear later without another save.
  expect(saved).toContain(`"customPractice":{"customPracticeId":${customPracticeId}}`);
  const { sessionEntityId: seId } = JSON.parse(saved);
  // The plan isn't saved between this change and opening it, so access has to be decided at the
  // time of reading.
  sketchById(server.store, customPracticeId)!.privateContent = false;
  expect(await newcomer('Planner/Open.do', { seId })).toContain(title);
  sketchById(server.store, customPracticeId)!.privateContent = true;
  // After the drawing was deleted, its id can't be added to other plans.
  await (
    await as('coach')
  )('DeleteCustomPractice.do', { cpId: customPracticeId });
  const late = await newcomer('Planner/Save.do', planner(showing(customPracticeId)));
  expect(late).not.toContain(`${customPracticeId}`);
});

it('refuses a plan whose texts would make lists of plans too large', async () => {
  const coach = await as('coach');
  const long = 'x'.repeat(100_000);
  expect(await coach('Planner/Save.do', planner({ purpose: long }))).toBe('planner error');
  const { sessionEntityId } = JSON.parse(
    await coach('Planner/Save.do', planner({ title: 'Ours' })),
  );
  // Each text has 91,000 characters and fits alone. The second request sends only the venue, but
  // `savePlan` checks it together with the stored purpose, which makes 182,000.
  const fields = [{ purpose: long.slice(9000) }, { venue: long.slice(9000) }];
  const [first, second] = fields.map((one) => planner({ ...one, sessionEntityId, title: 'Ours' }));
  expect(await coach('Planner/Save.do', first)).toContain('xxx');
  expect(await coach('Planner/Save.do', second)).toBe('planner error');
  // Texts in its sections may be long, because lists don't contain them.
  const sections = [{ title: long, practices: [] }];
  expect(await coach('Planner/Save.do', planner({ sections }))).toContain('xxx');
});

it("lets a plan whose texts are already too long be changed if they don't grow", async () => {
  const coach = await as('coach');
  const made = JSON.parse(await coach('Planner/Save.do', planner({ title: 'Ours' })));
  const seId: number = made.sessionEntityId;
  // One text of this length is accepted, but two of them, 120,000 characters together, are not.
  const long = 'x'.repeat(60_000);
  expect(await coach('Session/Save.do', { seId, purpose: long })).toContain('xxx');
  expect(await coach('Session/Save.do', { seId, shortStory: long })).toBe('error');
  // Stored before there was a limit.
  Object.assign(planById(server.store, seId)!, { shortStory: long });
  const opened = JSON.parse(await coach('Planner/Open.do', { seId }));
  // Each case starts from the plan as it was opened, not from the result of the case before. One
  // more character in the long purpose is refused, and one less is accepted although the plan
  // remains too long.
  for (const [changes, isSaved] of [
    [{ venue: 'Pitch 9', sections: [{ title: 'Warm-up', practices: [] }] }, true],
    [{ venue: `${long}${long}` }, false],
    [{ purpose: `${long}x` }, false],
    [{ purpose: long.slice(1) }, true],
  ] as const) {
    const reply = await coach('Planner/Save.do', planner({ ...opened, ...changes }));
    expect(reply !== 'planner error', Object.keys(changes).join()).toBe(isSaved);
  }
  // Purpose and short story still have 59,999 and 60,000 characters, so a further text is refused,
  // while replacing one of them by a shorter text works.
  expect(await coach('Session/Save.do', { seId, longStory: 'Longer' })).toBe('error');
  expect(await coach('Session/Save.do', { seId, shortStory: 'Short' })).toContain('Short');
});
