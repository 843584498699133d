import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { OverlayService } from './overlay.service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it('opens a dialog once if the user presses again while it is loading', async () => {
  const dialog = { present: async () => {}, onWillDismiss: async () => ({ data: 1 }) };
  const dialogs = { create: vi.fn(async () => dialog) };
  TestBed.configureTestingModule({
    providers: [
      { provide: ModalController, useValue: dialogs },
      { provide: PopoverController, useValue: {} },
    ],
  });
  const overlays = TestBed.inject(OverlayService);
  class Question {}
  class Message {}
  const question = { component: Question };
  const presses = [overlays.open(question), overlays.open(question)];
  const message = { component: Message, cssClass: 'small glimpse' };
  for (let index = 0; index < 2; index += 1) void overlays.open({ ...message });
  expect(dialogs.create).toHaveBeenCalledTimes(3);
  expect(await Promise.all(presses)).toEqual([{ data: 1 }, {}]);
  // Once the first dialog is open, another one may open over it.
  await overlays.open(question);
  expect(dialogs.create).toHaveBeenCalledTimes(4);
});

it('waits until nothing covers the page and the user has stopped typing', async () => {
  const open = new Set<string>();
  const controller = (name: string) => ({ getTop: async () => (open.has(name) ? {} : undefined) });
  TestBed.configureTestingModule({
    providers: [
      { provide: ModalController, useValue: controller('dialog') },
      { provide: PopoverController, useValue: controller('menu') },
    ],
  });
  const field = document.body.appendChild(document.createElement('input'));
  for (const [begin, end] of [
    [() => open.add('dialog'), () => open.clear()],
    [() => open.add('menu'), () => open.clear()],
    [() => field.focus(), () => field.blur()],
  ]) {
    begin();
    const free = vi.fn();
    void TestBed.inject(OverlayService).whenFree().then(free);
    await vi.advanceTimersByTimeAsync(1000);
    expect(free).not.toHaveBeenCalled();
    end();
    await vi.advanceTimersByTimeAsync(1000);
    expect(free).toHaveBeenCalled();
  }
  field.remove();
});
