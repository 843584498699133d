import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { plans } from '../planner/plan-store.ts';
import { accountById } from '../samples/accounts.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { ACCESS_KEY_ID } from '../storage/policy.ts';
import { sketchById } from './sketch.ts';

const COACH = 4101;
const sample = (name: string) => readFileSync(join(import.meta.dirname, '../samples/media', name));

let server: LocalServer;
let cookie: string;
let socket: WebSocket;
const notices: Record<string, never>[] = [];

beforeAll(async () => {
  server = await startLocalServer({ app: '.' });
  const order = JSON.stringify({ user: 'coach@kestrova.test', do: 'open' });
  const opened = await fetch(`${server.origin}/local/session`, { method: 'POST', body: order });
  cookie = `JSESSIONID=${(await opened.json()).kvJSession}`;
  socket = new WebSocket(`${server.origin.replace('http', 'ws')}/servlet/chat?userId=${COACH}`, {
    headers: { cookie },
  });
  socket.on('message', (text) => {
    // The server also sends heartbeats, which aren't JSON.
    if (String(text).startsWith('{')) notices.push(JSON.parse(String(text)));
  });
  await new Promise((resolve) => socket.once('open', resolve));
});
afterAll(async () => {
  socket.close();
  await server.close();
});

async function ask(action: string, fields: Record<string, string | number>) {
  const query = new URLSearchParams(
    Object.entries(fields).map(([key, value]) => [key, `${value}`]),
  );
  const reply = await fetch(`${server.origin}/drills/${action}?${query}`, { headers: { cookie } });
  const text = await reply.text();
  return text.startsWith('{') ? JSON.parse(text) : text;
}

interface SetUp {
  theDirectoryKey: string;
  policy: string;
  signature: string;
}

async function store(setUp: SetUp, name: string, content: Buffer, changes: object = {}) {
  const form = new FormData();
  const fields = {
    key: `standard${setUp.theDirectoryKey}/${name}`,
    AWSAccessKeyId: ACCESS_KEY_ID,
    policy: setUp.policy,
    signature: setUp.signature,
    success_action_status: '201',
    ...changes,
  };
  for (const [field, value] of Object.entries(fields)) form.append(field, value);
  form.append('file', new Blob([new Uint8Array(content)]), name);
  const address = `${server.origin}/storage/kestrova-uploads/`;
  return (await fetch(address, { method: 'POST', body: form })).status;
}

const bytesAt = async (path: string) =>
  Buffer.from(await (await fetch(`${server.origin}/${path}`)).arrayBuffer());

function callLive(method: string, more: object): void {
  const userHash = accountById(server.store, COACH)?.user.uniqueIdentifier;
  const metadata = { uuid: crypto.randomUUID() };
  socket.send(JSON.stringify({ method, userAccountId: COACH, userHash, metadata, ...more }));
}

it.each([
  ['netball-shot.jpg', 'image/jpeg', 'LambdaResizeImages', 'r_lambdaResizeImages'],
  ['netball-shot.mp4', 'video/mp4', 'DesktopTranscodeVideo', 'b_transcodeComplete'],
])(
  'stores %s, lists it in its folder and sends a message when it is ready',
  async (name, type, action, told) => {
    const setUp = await ask('Sketch/SetupAws.do', {
      title: name,
      fileMimeType: type,
      sportCodeId: 1001,
    });
    const cpId = setUp.sketch.customPracticeId;
    expect(sketchById(server.store, cpId)).toBeUndefined();
    expect(await store(setUp, name, sample(name))).toBe(201);
    const efp = `${setUp.theDirectoryKey}/${name}`;
    expect(await ask(`Sketch/${action}.do`, { cpId, efp })).toEqual({ accepted: cpId });
    expect(await bytesAt(efp)).toEqual(sample(name));

    callLive('sketchSaveExternalFilePath', { customPracticeId: cpId, externalFilePath: efp });
    await expect
      .poll(() => notices.map(({ method }) => method), { timeout: 60_000 })
      .toEqual(expect.arrayContaining(['r_sketchSaveExternalFilePath', told]));
    const record = await ask('JSON/CustomPractice.do', { cpId });
    expect(record).toMatchObject({
      width: 360,
      height: 640,
      sessionFolderId: 104_101,
      mimeType: type,
    });
    const thumbnail = await fetch(`${server.origin}/${record.imageSource.replace(name, 'b.png')}`);
    expect(thumbnail.headers.get('content-type')).toContain('image/');
  },
);

it.each(['photo-77.jfif', 'phot-77o'])('shows a photo that is named %s', async (name) => {
  const setUp = await ask('Sketch/SetupAws.do', { title: name, fileMimeType: 'image/jpeg' });
  await store(setUp, name, sample('netball-shot.jpg'));
  const efp = `${setUp.theDirectoryKey}/${name}`;
  await ask('Sketch/LambdaResizeImages.do', { cpId: setUp.sketch.customPracticeId, efp });
  const proxied = `/corvane/proxy/imgProxy.jsp?imgURL=${server.origin}/thumbnail${efp}`;
  for (const address of [efp, `/thumbnail${efp}`, proxied]) {
    const { headers } = await fetch(server.origin + address);
    expect(headers.get('content-type')).toBe('image/jpeg');
  }
});

it("draws a picture for a photo that browsers can't show", async () => {
  const setUp = await ask('Sketch/SetupAws.do', {
    title: 'IMG_1.HEIC',
    fileMimeType: 'image/heic',
  });
  await store(setUp, 'IMG_1.HEIC', Buffer.from('\0\0\0\x18ftypheic'));
  const efp = `${setUp.theDirectoryKey}/IMG_1.HEIC`;
  await ask('Sketch/LambdaResizeImages.do', { cpId: setUp.sketch.customPracticeId, efp });
  const { headers } = await fetch(`${server.origin}/thumbnail${efp}`);
  expect(headers.get('content-type')).toBe('image/svg+xml');
});

it('stores a document, lends it and shows its first page', async () => {
  const about = {
    title: 'Season.pdf',
    fileMimeType: 'application/pdf',
    fileType: 'aws-application/pdf',
  };
  const setUp = await ask('Session/SetupAws.do', { ...about, sessionType: 6 });
  const seId = setUp.session.sessionEntityId;
  const content = sample('season-overview.pdf');
  await store(setUp, 'Season-1.pdf', content);
  const path = `${setUp.theDirectoryKey}/Season-1.pdf`;
  const saved = await ask('Session/Save.do', { seId, resourceLocation: path });
  expect(saved).toMatchObject({
    title: about.title,
    fileType: about.fileType,
    resourceLocation: path,
  });
  // The app repeats the request if it got no answer.
  expect(await ask('Session/Save.do', { seId, resourceLocation: path })).toEqual(saved);
  expect(plans(server.store).filter((plan) => plan.sessionEntityId === seId)).toHaveLength(1);
  const { expiringUrl } = await ask('Newsletter/GetPdfEmbedableTempUrl.do', {
    ex: 15,
    pdfUrl: path,
  });
  expect(await bytesAt(expiringUrl)).toEqual(content);

  // The id alone must not reveal anything. Only the sender knows the path, too.
  notices.length = 0;
  callLive('sessionSave', { sessionEntityId: seId });
  callLive('sessionSave', { sessionEntityId: seId, resourceLocation: path });
  await expect.poll(() => notices).toHaveLength(2);
  expect(notices[0]).toMatchObject({ responseType: 'error' });
  expect(JSON.stringify(notices[0])).not.toContain(about.title);
  expect(notices[1]).toMatchObject({ responseData: { session: { title: about.title } } });
});

it('moves a file to the personal folder if its folder was deleted during the upload', async () => {
  const { sessionFolderId } = await ask('MyStuff/CreateFolder.do', { fn: 'Camp', psfId: 104_101 });
  const where = { title: 'a.jpg', fileMimeType: 'image/jpeg', sessionFolderId };
  const [photo, document] = [
    await ask('Sketch/SetupAws.do', where),
    await ask('Session/SetupAws.do', where),
  ];
  for (const one of [photo, document]) await store(one, 'a.jpg', sample('netball-shot.jpg'));
  expect(await ask('MyStuff/DeleteFolder.do', { sfId: sessionFolderId })).toBe('deleted');
  const cpId = photo.sketch.customPracticeId;
  await ask('Sketch/LambdaResizeImages.do', { cpId, efp: `${photo.theDirectoryKey}/a.jpg` });
  const stored = await ask('Session/Save.do', {
    seId: document.session.sessionEntityId,
    resourceLocation: `${document.theDirectoryKey}/a.jpg`,
  });
  for (const item of [await ask('JSON/CustomPractice.do', { cpId }), stored])
    expect(item.sessionFolderId).toBe(104_101);
});

it('sends no message about a photo that was deleted before it was ready', async () => {
  const send = async (title: string) => {
    const setUp = await ask('Sketch/SetupAws.do', { title, fileMimeType: 'image/jpeg' });
    await store(setUp, 'a.jpg', sample('netball-shot.jpg'));
    const row = { cpId: setUp.sketch.customPracticeId, efp: `${setUp.theDirectoryKey}/a.jpg` };
    await ask('Sketch/SaveExternalFilePath.do', row);
    return row.cpId;
  };
  notices.length = 0;
  await ask('DeleteCustomPractice.do', { cpId: await send('Blurred') });
  await send('Sharp');
  await expect.poll(() => JSON.stringify(notices), { timeout: 10_000 }).toContain('Sharp');
  expect(JSON.stringify(notices)).not.toContain('Blurred');
});

it("refuses forged upload forms, and doesn't list items whose file never arrived", async () => {
  const setUp = await ask('Sketch/SetupAws.do', { title: 'a.png', fileMimeType: 'image/png' });
  const content = Buffer.from('x');
  expect(await store(setUp, 'a.png', content, { signature: 'mine' })).toBe(403);
  expect(await store(setUp, 'a.png', content, { key: 'standard/upload/users/4102/x/a.png' })).toBe(
    403,
  );
  expect(await store(setUp, '../../../records.json', content)).toBe(403);
  const cpId = setUp.sketch.customPracticeId;
  await ask('Sketch/LambdaResizeImages.do', { cpId, efp: `${setUp.theDirectoryKey}/a.png` });
  expect(sketchById(server.store, cpId)).toBeUndefined();
});
