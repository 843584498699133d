import { expect, it } from 'vitest';
import { openApp } from './support/browser.ts';

it.each(['/', '/kv/'])('opens below %s and again after a reload', async (base) => {
  const page = await openApp(`${base}app/home`);
  for (const _ of ['first', 'reload']) {
    await page.getByRole('heading').first().waitFor();
    expect(new URL(page.url()).pathname).toBe(`${base}app/home`);
    await page.reload();
  }
});
