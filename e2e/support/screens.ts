import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Page, Request } from '@playwright/test';
import type { run } from 'axe-core';
import { advanceClockUntil } from './clock.ts';
import { expect, type OpenOptions, test } from './test.ts';

/** A page or dialog to check, once everything on it has loaded. */
export type Screen = {
  name: string;
  /** Who is signed in; see `openApp`. */
  user?: OpenOptions['user'];
  /** Leaves the phone's round menu open; otherwise it is closed. */
  menu?: boolean;
  /** Appears only some time after the page, so the page's clock is moved. */
  isLate?: boolean;
  /** For a screen that the other width lacks, or shows together with the previous one. */
  only?: 'phone' | 'desk';
  /** Opens the screen, if it has no address of its own. */
  open?: (page: Page, isPhone: boolean) => Promise<unknown>;
} & (
  | {
      /** The address of the screen, or of the page from which it opens. */
      at: string;
      /** A text to wait for, if it appears late. */
      shows?: string;
    }
  | {
      /** Without an address, the screen opens from the previous one. */
      at?: undefined;
      shows: string;
    }
);

const RULES = {
  // Users of speech control say the text that they see on a button.
  'label-content-name-mismatch': { enabled: true },
  // The pages below the one in view stay in the document, each with its own main part and bars.
  region: { enabled: false },
  'landmark-unique': { enabled: false },
  'landmark-no-duplicate-banner': { enabled: false },
  'landmark-no-duplicate-main': { enabled: false },
  'landmark-main-is-top-level': { enabled: false },
  'landmark-banner-is-top-level': { enabled: false },
  'landmark-contentinfo-is-top-level': { enabled: false },
};

/** Source of the accessibility checker. Running it in the page directly halves its time. */
const AXE = readFileSync(fileURLToPath(import.meta.resolve('axe-core/axe.min.js')), 'utf8');

/** Folder for a screenshot of every screen; none are taken if it is unset. */
const pictures = process.env['PICTURES'];

const WIDTHS = [390, 1280];

/**
 * Opens a section's pages and dialogs on a phone and on a wide window. Fails if something can't be
 * read, reached by keyboard or named by a screen reader, is wider than the window, or shows the key
 * of a text instead of the text.
 */
export function checkScreens(section: string, screens: Screen[]): void {
  for (const width of WIDTHS) {
    test(`everybody can use ${section} at ${width} px`, async ({ openApp, expectedErrors }) => {
      test.slow();
      let page: Page | undefined;
      let device: OpenOptions = {};
      let running = new Set<Request>();
      for (const screen of screens) {
        if (screen.only === (width < 768 ? 'desk' : 'phone')) continue;
        await test.step(screen.name, async () => {
          const { at, user, menu, isLate: clock } = screen;
          const isOther = device.user !== user || device.menu !== menu || device.clock !== clock;
          if (!page || (at && isOther)) {
            // Colours are measured, and would be wrong during a fade.
            device = { user, menu, clock, width, reducedMotion: true };
            // The page of the previous device would go on using the processor.
            await page?.context().close();
            page = await openApp(at, device);
            running = watchRequests(page);
          } else if (at) await goTo(page, at);
          await screen.open?.(page, width < 768);
          const text = screen.shows && page.getByText(screen.shows).last();
          if (text && clock) await advanceClockUntil(page, text);
          if (text) await expect(text).toBeVisible();
          await settle(page, running, !!device.menu);
          const picture = `${section}, ${screen.name}, ${width}.png`;
          if (pictures) await page.screenshot({ path: join(pictures, picture) });
          expect.soft(await faults(page), screen.name).toEqual([]);
        });
      }
      // Some drills have no prebuilt list of related items, and requesting it fails.
      expectedErrors();
    });
  }
}

/** Closes the previous screen's menu or dialog, and opens the next. */
export const instead =
  (open: (page: Page) => Promise<unknown>) =>
  async (page: Page): Promise<void> => {
    await page.keyboard.press('Escape');
    await open(page);
  };

/**
 * Opens another address. The page is loaded anew only if something covers it, because a change of
 * address inside the app takes a third of the time.
 */
async function goTo(page: Page, address: string): Promise<void> {
  const hasNavigated = await page.evaluate((to) => {
    // The app marks the history entry of whatever covers the page.
    if (history.state?.over || to === location.pathname + location.search) return false;
    history.pushState(null, '', to);
    dispatchEvent(new PopStateEvent('popstate'));
    return true;
  }, address);
  // The router numbers the entry once the page's code has loaded. It ignores the address that it
  // already has, even if the address bar shows another one.
  const isNumbered = () => !!history.state?.navigationId;
  const isOpen =
    hasNavigated &&
    (await page.waitForFunction(isNumbered, undefined, { timeout: 5000 }).catch(() => false));
  if (!isOpen) await page.goto(new URL(address, page.url()).href);
}

/** Returns the page's running requests, always up to date. */
function watchRequests(page: Page): Set<Request> {
  const running = new Set<Request>();
  page.on('request', (request) => running.add(request));
  for (const end of ['requestfinished', 'requestfailed'] as const) {
    page.on(end as 'requestfinished', (request) => running.delete(request));
  }
  return running;
}

/** Waits until all requests and animations have ended and no placeholder is left. */
async function settle(page: Page, running: Set<Request>, isMenuWanted: boolean): Promise<void> {
  await page.waitForLoadState('networkidle');
  // The line above waits only for the first requests of a page, so wait here for later ones.
  for (let quiet = 0; quiet < 3; quiet = running.size ? 0 : quiet + 1) {
    await page.waitForTimeout(50);
  }
  await page.waitForFunction(() => {
    const isSeen = (element: Element) => {
      const { top, bottom, left, right } = element.getBoundingClientRect();
      const isInView = bottom > 0 && top < innerHeight && right > 0 && left < innerWidth;
      const isInUse = !element.closest('[inert]') && element.checkVisibility();
      return bottom > top && isInView && isInUse;
    };
    // Slides are pale until they are in place.
    const passing = '.shape, ion-spinner, .start-cover, .preTransition';
    return ![...document.querySelectorAll(passing)].some(isSeen);
  });
  if (!isMenuWanted) await expect(page.locator('app-circular-menu.active .cover')).toBeHidden();
  await page.evaluate(async () => {
    const ends = document
      .getAnimations()
      .filter((one) => one.effect?.getComputedTiming().endTime !== Infinity)
      .map((one) => one.finished.catch(() => undefined));
    await Promise.all(ends);
  });
}

async function faults(page: Page): Promise<string[]> {
  // The window gets its title once the page has loaded.
  const isTitled = () => document.title !== 'Kestrova';
  await page.waitForFunction(isTitled, undefined, { timeout: 10_000 }).catch(() => undefined);
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(AXE);
  const barriers = await page.evaluate(findBarriers, RULES);
  return [...barriers, ...(await findMisread(page)), ...(await page.evaluate(findSlips))];
}

async function findBarriers(rules: typeof RULES): Promise<string[]> {
  const { axe } = window as unknown as { axe: { run: typeof run } };
  const { violations } = await axe.run({ rules, resultTypes: ['violations'] });
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ target, failureSummary }) => {
      const reason = failureSummary?.split('\n').slice(1).join(' ').trim();
      return `${id}: ${target.join(' ')} (${reason})`;
    }),
  );
}

const MAIN = 'main, [role="main"]';

/**
 * Returns what screen readers would read wrongly: links and buttons without a name, and a page that
 * doesn't have exactly one main part. Asks the browser's accessibility tree, which axe doesn't use.
 */
async function findMisread(page: Page): Promise<string[]> {
  const browser = await page.context().newCDPSession(page);
  const { nodes } = await browser.send('Accessibility.getFullAXTree');
  await browser.detach();
  const read = nodes.filter(({ ignored }) => !ignored);
  const withRole = (...roles: string[]) => read.filter(({ role }) => roles.includes(role?.value));
  // A dialog or menu hides the main part of the page.
  const mainParts = withRole('main').length || Math.min(await page.locator(MAIN).count(), 1);
  return [
    ...withRole('button', 'link')
      .filter(({ name }) => !name?.value)
      .map(({ role }) => `a ${role?.value} has no name`),
    ...(mainParts === 1 ? [] : [`there are ${mainParts} main parts`]),
  ];
}

function findSlips(): string[] {
  const isUntitled = document.title === 'Kestrova' || !document.title.endsWith('Kestrova');
  const { scrollWidth, clientWidth } = document.documentElement;
  const keys = document.body.innerText.match(/(?<=^|\s)[a-z]+(?:\.[a-z]+)+(?=\s|$)/gim) ?? [];
  return [
    ...(isUntitled ? [`the window is titled "${document.title}"`] : []),
    ...(scrollWidth > clientWidth ? [`the page is ${scrollWidth} px wide`] : []),
    ...keys.map((key) => `"${key}" has no text`),
  ];
}
