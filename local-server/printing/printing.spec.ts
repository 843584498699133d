import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';

const PNG = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
/** A private plan of the coach. */
const OWN = 100_150;

let server: LocalServer;
beforeAll(async () => (server = await startLocalServer({ app: 'none' })));
beforeEach(() => server.store.reset());
afterAll(() => server.close());

async function as(user: string): Promise<(path: string, body?: FormData) => Promise<Response>> {
  const order = { method: 'POST', body: JSON.stringify({ user, do: 'open' }) };
  const { kvJSession } = await (await fetch(`${server.origin}/local/session`, order)).json();
  const headers = { cookie: `JSESSIONID=${kvJSession}` };
  return (path, body) =>
    fetch(`${server.origin}/${path}`, { headers, ...(body && { method: 'POST', body }) });
}

const openPlan = async (ask: Awaited<ReturnType<typeof as>>) =>
  (await ask(`drills/Planner/Open.do?seId=${OWN}`)).json();

it('stores the picture of a plan only for users who may edit it', async () => {
  const coach = await as('coach@kestrova.test');
  const image = encodeURIComponent(PNG.toString('base64'));
  const send = async (ask: typeof coach, data = image) =>
    (await ask(`drills/Session/CreateThumbnails.do?seId=${OWN}&imageData=${data}`)).text();
  expect(await send(await as('newcomer@kestrova.test'))).toBe('error');
  expect(await send(coach, 'PHN2Zz4=')).toBe('error');
  expect(await send(coach)).toBe('success');
  const { directory } = await openPlan(coach);
  const picture = await coach(`thumbnail${directory}/i/a.png`);
  expect(Buffer.from(await picture.arrayBuffer())).toEqual(PNG);
});

it('stores the PDF of a plan and lends it at a temporary address', async () => {
  const coach = await as('coach@kestrova.test');
  const form = new FormData();
  form.append('uploadFile', new Blob(['%PDF-1.7 plan']), 'plan.pdf');
  form.append('seId', String(OWN));
  expect(await (await coach('drills/Session/UploadPDF.do', form)).text()).toBe('success');
  const { pdfUrl } = await openPlan(coach);
  // Everybody with the address may read it.
  expect(pdfUrl).toMatch(/\/[\da-f]{24}\/plan\.pdf$/);
  const lent = await coach(`drills/Newsletter/GetPdfEmbedableTempUrl.do?ex=15&pdfUrl=${pdfUrl}`);
  const { expiringUrl } = await lent.json();
  expect(await (await fetch(server.origin + expiringUrl)).text()).toBe('%PDF-1.7 plan');
});

it.each(['MyStuff/DeleteSession.do', 'User/DeleteAccount.do'])(
  "removes a plan's PDF and picture with the plan: %s",
  async (action) => {
    const colleague = await as('colleague@kestrova.test');
    const planner = encodeURIComponent(JSON.stringify({ title: 'Ours' }));
    const made = await (await colleague(`drills/Planner/Save.do?planner=${planner}`)).json();
    const seId = made.sessionEntityId;
    const form = new FormData();
    form.append('uploadFile', new Blob(['%PDF-1.7 plan']), 'plan.pdf');
    form.append('seId', seId);
    await colleague('drills/Session/UploadPDF.do', form);
    const image = encodeURIComponent(PNG.toString('base64'));
    await colleague(`drills/Session/CreateThumbnails.do?seId=${seId}&imageData=${image}`);
    const plan = await (await colleague(`drills/Planner/Open.do?seId=${seId}`)).json();
    const areThere = async () =>
      Promise.all(
        [plan.pdfUrl, `/thumbnail${plan.directory}/i/a.png`].map(
          async (path) => (await fetch(server.origin + path)).ok,
        ),
      );
    expect(await areThere()).toEqual([true, true]);
    await colleague(`drills/${action}?seId=${seId}`);
    expect(await areThere()).toEqual([false, false]);
  },
);

it("publishes a plan at an address that can't be guessed, and keeps its pass code", async () => {
  const coach = await as('coach@kestrova.test');
  const ask = async (query: string) => (await coach(`drills/${query}`)).text();
  expect(await ask(`CheckPublishedSession.do?seId=${OWN}`)).toContain('Publish Session');
  const reply = await ask(`PublishSession.do?seId=${OWN}&p=a%26b`);
  expect(reply).toMatch(
    /_blank">[^<]+\/drills\/OPS\.do\?id=[\w-]{12}<\/a>.*Code:<\/span> a&#38;b</,
  );
  expect(await ask(`PublishSession.do?seId=${OWN}`)).toBe(reply);
  const newcomer = await as('newcomer@kestrova.test');
  const refusal = await newcomer(`drills/PublishSession.do?seId=${OWN}`);
  expect(await refusal.text()).toBe('error');
});

it.each([
  ['/viewer/movies/hockey/thumbs/H21004.png?dt=1', 200],
  ['/drills/LogoutAction.do', 403],
  ['http://169.254.169.254/a.png', 403],
  ['http://localhost:1/a.png', 403],
])('answers a request for the picture %s with status %s', async (path, status) => {
  const address = path.startsWith('/') ? server.origin + path : path;
  const reply = await fetch(`${server.origin}/corvane/proxy/imgProxy.jsp?imgURL=${address}`);
  expect(reply.status).toBe(status);
});
