import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';
import { sketches } from './sketch.ts';

const png =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

let server: LocalServer;
const cookies = new Map<string, string>();

beforeAll(async () => {
  server = await startLocalServer({ app: '.' });
});
afterAll(() => server.close());

/** Sends a form to an action as a user. Replies that aren't JSON are returned as text. */
async function send(
  who: string,
  action: string,
  fields: Record<string, string | number | boolean>,
) {
  if (!cookies.has(who)) {
    const order = JSON.stringify({ user: `${who}@kestrova.test`, do: 'open' });
    const opened = await fetch(`${server.origin}/local/session`, { method: 'POST', body: order });
    cookies.set(who, `JSESSIONID=${(await opened.json()).kvJSession}`);
  }
  const body = new URLSearchParams(Object.entries(fields).map(([key, value]) => [key, `${value}`]));
  const headers = { cookie: cookies.get(who) ?? '' };
  const reply = await fetch(`${server.origin}/drills/${action}`, { method: 'POST', body, headers });
  const text = await reply.text();
  return text.startsWith('{') ? JSON.parse(text) : text;
}

const titled = (title: string) => {
  const found = sketches(server.store).find((sketch) => sketch.title === title);
  if (!found) throw new Error(`There is no ${title}.`);
  return found.customPracticeId;
};

describe('an item', () => {
  it("keeps the fields that a save doesn't send, and returns its new date", async () => {
    const cpId = titled('Corner with two runners');
    const before = await send('coach', 'JSON/CustomPractice.do', { cpId });
    const after = await send('coach', 'SaveCustomPractice.do', {
      cpId,
      title: 'Corner, 2 runners',
    });
    expect(after).toEqual({ ...before, title: 'Corner, 2 runners', modified: after.modified });
    expect(after.modified).not.toBe(before.modified);
    expect(after.description).toContain('Injector');
    expect(await send('coach', 'JSON/CustomPractice.do', { cpId })).toEqual(after);
  });

  it('can be drawn, opened again and shows its new picture', async () => {
    const canvasJson = JSON.stringify({ objects: [{ type: 'rect' }], template: { name: 'Half' } });
    const drawing = {
      cpId: -1,
      customType: 'CHLK',
      width: 300,
      height: 200,
      title: 'New',
      image: png,
    };
    const made = await send('coach', 'SaveCustomPractice.do', {
      ...drawing,
      canvasJson,
      sfId: 104_101,
    });
    expect(made).toMatchObject({ sessionFolderId: 104_101, authorId: 4101, privateContent: true });
    const cpId = made.customPracticeId;
    const opened = await send('coach', 'EditCustomPractice.do', { cpId });
    expect(opened).toEqual({ ...JSON.parse(canvasJson), modified: made.modified });
    expect(await send('colleague', 'EditCustomPractice.do', { cpId })).toEqual({});
    const picture = await fetch(server.origin + made.imageSource.replace('a.png', 'c.png'));
    expect(Buffer.from(await picture.arrayBuffer()).toString('base64')).toBe(png);
    const copy = await send('coach', 'ChalkBoard/Copy.do', { cpId });
    await send('coach', 'DeleteCustomPractice.do', { cpId });
    const statusOf = async (path: string) => (await fetch(server.origin + path)).status;
    expect([await statusOf(made.imageSource), await statusOf(copy.imageSource)]).toEqual([
      404, 200,
    ]);
  });

  it('keeps its date when it is moved', async () => {
    const cpId = titled('Pass, pass, shoot');
    const { modified } = await send('coach', 'JSON/CustomPractice.do', { cpId });
    const moved = await send('coach', 'SaveCustomPractice.do', { cpId, sessionFolderId: 9 });
    expect(moved).toMatchObject({ sessionFolderId: 9, modified });
  });

  it.each([
    ['colleague', 'SaveCustomPractice.do', 'Press from the front', { title: 'Mine now' }],
    ['colleague', 'JSON/CustomPractice.do', 'Pass, pass, shoot', {}],
    ['colleague', 'ChalkBoard/Copy.do', 'Press from the front', {}],
    ['colleague', 'DeleteCustomPractice.do', 'Press from the front', {}],
    ['colleague', 'Sketch/SaveExternalFilePath.do', 'Pass, pass, shoot', {}],
    ['coach', 'SaveCustomPractice.do', 'Pass, pass, shoot', { sessionFolderId: 104_102 }],
    ['coach', 'SaveCustomPractice.do', 'Pass, pass, shoot', { width: 'wide' }],
    ['coach', 'SaveCustomPractice.do', 'Pass, pass, shoot', { canvasJson: '{"objects":[]}' }],
  ])('refuses an invalid request: %s sends %s for "%s"', async (who, action, title, fields) => {
    const before = structuredClone(sketches(server.store));
    expect(await send(who, action, { cpId: titled(title), ...fields })).toBe('error');
    expect(sketches(server.store)).toEqual(before);
  });

  it('is visible to others if it is public, can be copied by its owner, and is gone after it was deleted', async () => {
    const cpId = titled('Press from the front');
    expect(await send('colleague', 'JSON/CustomPractice.do', { cpId })).toMatchObject({
      user: { fullName: 'Robin Ashdown' },
      sportDetail: { sportName: 'Hockey' },
    });
    const copy = await send('coach', 'ChalkBoard/Copy.do', { cpId });
    expect(copy).toMatchObject({ title: 'Press from the front', privateContent: true });
    expect((await fetch(server.origin + copy.imageSource)).status).toBe(200);
    await send('coach', 'DeleteCustomPractice.do', { cpId });
    expect(await send('coach', 'JSON/CustomPractice.do', { cpId })).toBe('error');
    expect((await fetch(server.origin + copy.imageSource)).status).toBe(200);
  });

  it('stays visible in a plan after it was deleted, until the plan is deleted, too', async () => {
    const made = await send('coach', 'SaveCustomPractice.do', { cpId: -1, image: png });
    const { customPracticeId: cpId, imageSource } = made;
    const planner = JSON.stringify({
      sessionPractices: [{ customPractice: { customPracticeId: cpId } }],
    });
    const { sessionEntityId: seId } = await send('coach', 'Planner/Save.do', { planner });
    await send('coach', 'DeleteCustomPractice.do', { cpId });
    expect(await send('coach', 'JSON/CustomPractice.do', { cpId })).toBe('error');
    expect(JSON.stringify(await send('coach', 'Planner/Open.do', { seId }))).toContain(imageSource);
    const statusOf = async () => (await fetch(server.origin + imageSource)).status;
    expect(await statusOf()).toBe(200);
    expect(await send('coach', 'MyStuff/DeleteSession.do', { seId })).toBe('deleted');
    expect(await statusOf()).toBe(404);
  });

  it('can be added to the favourites by those who may see it', async () => {
    const customPracticeId = titled('Counter after a lost corner');
    expect(await send('coach', 'Sketches/FavoriteThis.do', { customPracticeId })).toBe('success');
    const { chalkboards } = await send('coach', 'UsersFavourites.do', { scId: 1001 });
    expect(chalkboards.at(-1)).toMatchObject({ customPracticeId });
    const hidden = { customPracticeId: titled('Pass, pass, shoot') };
    expect(await send('colleague', 'Sketches/FavoriteThis.do', hidden)).toBe('error');
  });

  it('has a picture, whatever its kind', async () => {
    for (const { customPracticeId: cpId, title } of sketches(server.store)) {
      const { imageSource, fileName } = await send('staff', 'JSON/CustomPractice.do', { cpId });
      const path = (imageSource || fileName).replace(/[^/]+$/, 'a.png');
      if (!path) continue;
      const reply = await fetch(`${server.origin}/${path}`);
      expect([title, reply.headers.get('content-type')]).toEqual([
        title,
        expect.stringContaining('image/'),
      ]);
    }
  });
});
