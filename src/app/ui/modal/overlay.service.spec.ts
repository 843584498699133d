import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { OverlayService } from './overlay.service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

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
