/* Creates the picture in the README: the home page on a desktop screen, and a drill on a phone. */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { type Browser, chromium } from '@playwright/test';
import { startLocalServer } from '../local-server/server.ts';
import { findChromium } from './setup.mjs';

const root = join(import.meta.dirname, '..');

/**
 * Serves the finished build, so the app must have been built before. `session`, `ask` and `take`
 * all read this constant and can only be called after it is set.
 */
const server = await startLocalServer({ app: join(root, 'dist/kestrova/browser') });
const browser = await chromium.launch({ executablePath: findChromium() });
const desk = await take(browser, '/app/home', { width: 1280, height: 800 });
/**
 * The drill's address comes from the server's own list, whose first entry is shown.
 */
const drills = await (await ask(`drills/Hockey/passing-and-receiving/jsonIndex.jsp`)).json();
const phone = await take(browser, `/app/${drills.practices[0].linkHref}`, {
  width: 390,
  height: 800,
});

const frame = 'border-radius:16px;box-shadow:0 8px 32px rgb(28 29 38 / 25%)';
const both = await browser.newPage({ viewport: { width: 1400, height: 720 } });
// Both pictures are embedded as data URLs, so this page needs no server. At 1060 wide, the 1280 ×
// 800 desktop picture is about 663 high and ends near 693, within the page's 720.
await both.setContent(
  `<body style="margin:0;height:720px;position:relative;background:#e3f2f9">
    <img src="${desk}" width="1060" style="position:absolute;left:40px;top:30px;${frame}">
    <img src="${phone}" width="310" style="position:absolute;right:40px;top:54px;${frame}">`,
);
mkdirSync(join(root, 'docs'), { recursive: true });
await both.screenshot({ path: join(root, 'docs/kestrova.png') });
await browser.close();
await server.close();

/**
 * Opens a session for the test user and returns its id. Each request and each picture gets one of
 * its own.
 */
async function session(): Promise<string> {
  const body = JSON.stringify({ user: 'coach@kestrova.test', do: 'open' });
  const reply = await fetch(`${server.origin}/local/session`, { method: 'POST', body });
  return (await reply.json()).kvJSession;
}

async function ask(action: string): Promise<Response> {
  return fetch(`${server.origin}/${action};jsessionid=${await session()}?dec=none`);
}

async function take(
  on: Browser,
  path: string,
  viewport: { width: number; height: number },
): Promise<string> {
  // A separate context keeps the cookies and screen size of the two pictures apart. The scale of
  // 1.5 turns a width of 1280 into 1920 pixels.
  const context = await on.newContext({
    viewport,
    reducedMotion: 'reduce',
    deviceScaleFactor: 1.5,
  });
  // Must be set before the page is opened, so that its first request already carries the session.
  await context.addCookies([{ name: 'JSESSIONID', value: await session(), url: server.origin }]);
  const page = await context.newPage();
  await page.goto(server.origin + path);
  // `goto` only waits for the page's load event, and the app can still be fetching and drawing
  // content after that.
  await page.waitForTimeout(6000);
  const picture = await page.screenshot();
  return `data:image/png;base64,${picture.toString('base64')}`;
}
