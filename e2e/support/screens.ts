import { join } from 'node:path';
import { AxeBuilder } from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { expect, type OpenOptions, test } from './test.ts';

/** One page or dialog, as it stands when everything on it has arrived. */
export interface Screen {
  name: string;
  /** Its address, or that of the page from which it opens. */
  at: string;
  /** Who looks at it; see `openApp`. */
  user?: OpenOptions['user'];
  /** What to press until it stands there. */
  open?: (page: Page, isPhone: boolean) => Promise<unknown>;
}

/** The outlet keeps the pages below the one in view, each with its own main part and its bars. */
const OUTLET = [
  'region',
  'landmark-unique',
  'landmark-no-duplicate-banner',
  'landmark-no-duplicate-main',
  'landmark-main-is-top-level',
  'landmark-banner-is-top-level',
  'landmark-contentinfo-is-top-level',
];

/** A folder for a picture of every screen, for who wants to look at them all. */
const pictures = process.env['PICTURES'];

const WIDTHS = [390, 1280];

/**
 * Opens a section's pages and dialogs, each on a phone and on a desk, and fails on whatever can't
 * be read, reached by keyboard or named by a screen reader, runs out of the window, or shows a
 * text's key in place of the text.
 */
export function checkScreens(section: string, screens: Screen[]): void {
  for (const width of WIDTHS) {
    test(`everybody can use ${section} at ${width} px`, async ({ openApp, expectedErrors }) => {
      test.slow();
      let page: Page | undefined;
      let user: Screen['user'];
      for (const screen of screens) {
        await test.step(screen.name, async () => {
          if (page && user === screen.user) await page.goto(new URL(screen.at, page.url()).href);
          else page = await openApp(screen.at, { user: (user = screen.user), width });
          await screen.open?.(page, width < 768);
          await settle(page);
          const picture = `${section}, ${screen.name}, ${width}.png`;
          if (pictures) await page.screenshot({ path: join(pictures, picture) });
          expect.soft(await faults(page), screen.name).toEqual([]);
        });
      }
      // Not every drill has a prebuilt list of what goes with it.
      expectedErrors();
    });
  }
}

/** Waits for requests and movements to end. */
async function settle(page: Page): Promise<void> {
  await page.waitForLoadState('networkidle');
  await page.evaluate(async () => {
    const ends = document
      .getAnimations()
      .filter((one) => one.effect?.getComputedTiming().endTime !== Infinity)
      .map((one) => one.finished.catch(() => undefined));
    await Promise.all(ends);
  });
}

async function faults(page: Page): Promise<string[]> {
  const { violations } = await new AxeBuilder({ page })
    .setLegacyMode()
    .disableRules(OUTLET)
    .analyze();
  const lines = violations.flatMap(({ id, nodes }) =>
    nodes.map(({ target, failureSummary }) => {
      const reason = failureSummary?.split('\n').slice(1).join(' ').trim();
      return `${id}: ${target.join(' ')} (${reason})`;
    }),
  );
  return [...lines, ...(await page.evaluate(findSlips))];
}

function findSlips(): string[] {
  const { scrollWidth, clientWidth } = document.documentElement;
  const keys = document.body.innerText.match(/(?<=^|\s)[a-z]+(?:\.[a-z]+)+(?=\s|$)/gim) ?? [];
  return [
    ...(scrollWidth > clientWidth ? [`the page is ${scrollWidth} px wide`] : []),
    ...keys.map((key) => `"${key}" has no text`),
  ];
}
