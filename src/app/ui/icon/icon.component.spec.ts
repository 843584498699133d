/*
 * Renders the icon component with a stubbed fetch whose reply is a sheet of three symbols. The `d`
 * of each symbol's path is the symbol's own name, so reading it back tells which drawing the
 * component put in. The first icon starts the download and is drawn when the sheet arrives, which
 * is why the tests poll.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { IconComponent } from './icon.component';

const sheet = ['fas-star', 'ico-Ice-Hockey', 'ico-default']
  .map((name) => `<symbol id="${name}"><path d="${name}"/></symbol>`)
  .join('');
const answer = vi.fn<typeof fetch>();

beforeEach(() => {
  answer.mockReset();
  // Builds a new Response per call, since a body can be read only once.
  answer.mockImplementation(
    async () => new Response(`<svg xmlns="http://www.w3.org/2000/svg">${sheet}</svg>`),
  );
  vi.stubGlobal('fetch', answer);
});
afterEach(() => vi.unstubAllGlobals());

function show(name: IconComponent['name'] extends () => infer Name ? Name : never, label = '') {
  const fixture = TestBed.createComponent(IconComponent);
  fixture.componentRef.setInput('name', name);
  fixture.componentRef.setInput('label', label);
  fixture.autoDetectChanges();
  return fixture.nativeElement as HTMLElement;
}
const drawn = (icon: HTMLElement) => icon.querySelector('path')?.getAttribute('d');

it.each([
  { name: 'fas-star', label: 'Favourite', drawing: 'fas-star', hidden: null },
  { name: 'ico-Ice-Hockey', label: '', drawing: 'ico-Ice-Hockey', hidden: 'true' },
  { name: 'ico-Kabaddi', label: '', drawing: 'ico-default', hidden: 'true' },
] as const)('draws $name as $drawing', async ({ name, label, drawing, hidden }) => {
  const icon = show(name, label);
  await expect.poll(() => drawn(icon)).toBe(drawing);
  expect(icon.getAttribute('aria-hidden')).toBe(hidden);
  expect(icon.getAttribute('aria-label')).toBe(label || null);
});

it('loads the drawings once, and again only after a failure', async () => {
  answer.mockRejectedValueOnce(new TypeError('offline'));
  const early = show('fas-star');
  await expect.poll(() => answer).toHaveBeenCalledOnce();
  // Lets the rejection pass through `catch` and `finally` first: while `loading` is still true,
  // the `online` event would start no second download.
  await new Promise((resolve) => setTimeout(resolve));
  dispatchEvent(new Event('online'));
  await expect.poll(() => drawn(early)).toBe('fas-star');
  // Needs no polling: the sheet is already there, so the first change detection draws the icon.
  expect(drawn(show('fas-star'))).toBe('fas-star');
  expect(answer).toHaveBeenCalledTimes(2);
});
