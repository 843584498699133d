import { PrintPage } from '../../e2e/pages/print.page.ts';
import { type Bench, COACH, inMs, newPhone } from './phone.ts';

/** Sample plan for a whole season. */
const LONG_PLAN = 100_177;

/**
 * Measures printing, including the time to load the PDF library and fonts, without slowing down the
 * processor.
 */
export async function timePrinting(bench: Bench): Promise<void> {
  const page = await newPhone(bench, COACH);
  await page.goto(`${bench.server.origin}/welcome`);
  const { ms, bytes, pages } = await new PrintPage(page).print(LONG_PLAN);
  await page.context().close();
  const size = `${pages.length} pages, ${Math.round(bytes / 1000)} kB`;
  console.log(`Printing 40 practices with 60 diagrams: ${inMs(ms)}, ${size}`);
}
