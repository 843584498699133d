import { TestBed } from '@angular/core/testing';
import { MenuController } from '@ionic/angular/menu-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { beforeEach, expect, it, vi } from 'vitest';
import { AGAIN, PromptScheduler } from './prompt-scheduler.service';

let open: Partial<Record<'dialog' | 'popover', HTMLElement>> & { menu?: string };

beforeEach(() => {
  open = {};
  const menus = {
    getOpen: async () => open.menu,
    isOpen: async (side: string) => side === open.menu,
  };
  const providers = [
    { provide: MenuController, useValue: menus },
    { provide: ModalController, useValue: { getTop: async () => open.dialog } },
    { provide: PopoverController, useValue: { getTop: async () => open.popover } },
  ];
  TestBed.configureTestingModule({ providers });
});

const layer = (className = '') => Object.assign(document.createElement('div'), { className });

it.each<[string, () => void, boolean]>([
  ['a free page', () => {}, true],
  ['a dialog', () => (open.dialog = layer()), false],
  ['a popover', () => (open.popover = layer()), false],
  ['a side menu', () => (open.menu = 'start'), false],
  ['a page beside the clipboard', () => (open.menu = 'end'), true],
  ['the dialog that it may cover', () => (open.dialog = layer('changeSportPop')), true],
])('shows a prompt over %s only if that is allowed', async (_what, prepare, isShown) => {
  prepare();
  const present = vi.fn(async () => undefined);
  const passed = await TestBed.inject(PromptScheduler).show(present, 'changeSportPop');
  expect([passed, present.mock.calls.length]).toEqual([isShown, Number(isShown)]);
});

it('shows one prompt at a time, and the next one afterwards, even if the first failed', async () => {
  const prompts = TestBed.inject(PromptScheduler);
  let fail = (_: Error) => {};
  const showing = new Promise<void>((_, reject) => (fail = reject));
  const first = prompts.show(() => showing);
  expect(await prompts.show(async () => undefined)).toBe(false);
  fail(new Error('not loaded'));
  await expect(first).rejects.toThrow('not loaded');
  expect(await prompts.show(async () => undefined)).toBe(true);
});

it('asks the user for one thing at a time, with some minutes in between, but shows hints meanwhile', async () => {
  vi.useFakeTimers();
  const prompts = TestBed.inject(PromptScheduler);
  const present = vi.fn(async () => undefined);
  const wait = async () => !!(await vi.advanceTimersByTimeAsync(AGAIN));
  await prompts.askLater(present, async () => false);
  await prompts.askLater(present, async () => false);
  expect([await prompts.show(async () => undefined), present.mock.calls.length]).toEqual([true, 1]);
  const since = Date.now();
  await prompts.askLater(present, wait);
  expect([Date.now() - since > 200_000, present.mock.calls.length]).toEqual([true, 2]);
  vi.useRealTimers();
});

it('shows a prompt later if the page is busy, as long as it is still wanted', async () => {
  const prompts = TestBed.inject(PromptScheduler);
  const present = vi.fn(async () => undefined);
  open.dialog = layer();
  expect(await prompts.showLater(present, async () => false)).toBe(false);
  const closeDialog = async () => !(open.dialog = undefined);
  expect(await prompts.showLater(present, closeDialog)).toBe(true);
  expect(present).toHaveBeenCalledOnce();
});
