import { afterAll, beforeAll, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';

let server: LocalServer;
let sessionId: string;
const png = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 1, 2, 3]);

beforeAll(async () => {
  server = await startLocalServer({ app: 'nowhere' });
  const user = await fetch(
    `${server.origin}/Login.do?userName=coach@kestrova.test&password=practice`,
  );
  sessionId = (await user.json()).kvJSession;
});
afterAll(() => server.close());

async function setImage(fields: Record<string, string>): Promise<string> {
  const address = `${server.origin}/corvane/UserProfile/S3SetProfileImage.do;jsessionid=${sessionId}`;
  return (await fetch(address, { method: 'POST', body: new URLSearchParams(fields) })).text();
}

async function portraitInProperties(): Promise<string> {
  const address = `${server.origin}/drills/iphone/app2010/properties.jsp;jsessionid=${sessionId}`;
  return (await (await fetch(address)).json()).user.portraitSrc;
}

it("keeps a user's portrait until the user removes it", async () => {
  const imageDataString = png.toString('base64');
  const before = await portraitInProperties();
  expect(await setImage({ userAccountId: '4102', imageDataString })).toBe('error');
  expect(await setImage({ userAccountId: '4101', imageDataString: 'PHN2Zz4=' })).toBe('error');
  expect(await portraitInProperties()).toBe(before);

  const portrait = await setImage({ userAccountId: '4101', imageDataString });
  expect(await portraitInProperties()).toBe(portrait);
  const small = await fetch(server.origin + portrait.replace('-120.jpg', '-80_thumb.jpg'));
  expect(Buffer.from(await small.arrayBuffer())).toEqual(png);

  const account = JSON.parse(await setImage({ userAccountId: '4101', clearImage: 'true' }));
  expect(account).toMatchObject({ userAccountId: 4101, portraitSrc: '', hasProfileImage: false });
  expect(await portraitInProperties()).toBe('');
});
