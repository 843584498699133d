import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium, type Page } from '@playwright/test';
import { type LocalServer, startLocalServer } from '../../local-server/server.ts';
import { findChromium } from '../setup.mjs';

export const COACH = 'coach@kestrova.test';
/** A user whose clipboard has content. */
export const COLLEAGUE = 'colleague@kestrova.test';

/** How many times slower a phone's processor is than this machine's. */
export const SLOWNESS = 4;

export interface Bench {
  server: LocalServer;
  browser: Browser;
}

export async function startBench(): Promise<Bench> {
  const app = join(import.meta.dirname, '../../dist/kestrova/browser');
  const server = await startLocalServer({ app });
  return { server, browser: await chromium.launch({ executablePath: findChromium() }) };
}

/** Opens a page with its own cookies and storage. Close its context when done. */
export async function newPhone({ server, browser }: Bench, user?: string): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
  });
  if (user) await signIn(context, server.origin, user);
  return context.newPage();
}

/** Signs the user in and returns the session id. */
export async function signIn(
  context: BrowserContext,
  origin: string,
  user = COACH,
): Promise<string> {
  const session = await newSession(origin, user);
  await context.addCookies([{ name: 'JSESSIONID', value: session, url: origin }]);
  return session;
}

export async function newSession(origin: string, user = COACH): Promise<string> {
  const order = { method: 'POST', body: JSON.stringify({ user, do: 'open' }) };
  return (await (await fetch(`${origin}/local/session`, order)).json()).kvJSession;
}

export async function slowDown(page: Page): Promise<void> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
}

/** Opens an address; resolves to the time in ms until the page can be used. */
export async function open(page: Page, address: string): Promise<number> {
  await page.goto(address, { waitUntil: 'commit' });
  const usable = await page.waitForFunction(usableSince, undefined, { polling: 'raf' });
  return Number(await usable.jsonValue());
}

/**
 * Returns the current time once the page is visible and shows no placeholder or spinner; otherwise
 * 0.
 */
function usableSince(): number {
  const isSeen = (element: Element): boolean => {
    const { top, bottom, height } = element.getBoundingClientRect();
    return height > 0 && bottom > 0 && top < innerHeight && element.checkVisibility();
  };
  const seen = (selector: string) => [...document.querySelectorAll(selector)].some(isSeen);
  const isReady =
    seen('ion-router-outlet ion-content') && !seen('.shape, ion-spinner, .start-cover');
  return isReady ? performance.now() : 0;
}

export function median(numbers: number[]): number {
  return numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)];
}

export const inMs = (time: number): string => `${Math.round(time)} ms`;
