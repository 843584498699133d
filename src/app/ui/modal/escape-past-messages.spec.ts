import { expect, it, vi } from 'vitest';
import { escapePastMessages } from './escape-past-messages';

it.each([
  ['<ion-toast>', 1],
  ['<ion-popover class="glimpse">', 1],
  ['<ion-popover class="overlay-hidden">', 0],
  ['<ion-popover style="z-index: 2; pointer-events: none">', 1],
  ['<ion-popover style="z-index: 2">', 0],
])('closes the dialog below %s on Escape, unless Ionic does: %i', (last, times) => {
  document.body.innerHTML = `<ion-modal style="z-index: 1"></ion-modal>${last}`;
  const dismiss = vi.fn();
  Object.assign(document.querySelector('ion-modal')!, { dismiss, backdropDismiss: true });
  escapePastMessages(new KeyboardEvent('keydown', { key: 'Escape' }));
  expect(dismiss).toHaveBeenCalledTimes(times);
});
