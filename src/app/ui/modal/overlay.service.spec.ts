import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { expect, it, vi } from 'vitest';
import { OverlayService } from './overlay.service';

/** A dialog or popover that is open until `close` is called. */
function layer() {
  let top: object | undefined;
  let close = () => {};
  const closed = new Promise<void>((resolve) => {
    close = () => {
      top = undefined;
      resolve();
    };
  });
  top = { onDidDismiss: () => closed };
  return { getTop: async () => top, close };
}

it('waits until nothing covers the page and the user has stopped typing', async () => {
  const [dialog, popover] = [layer(), layer()];
  TestBed.configureTestingModule({
    providers: [
      { provide: ModalController, useValue: dialog },
      { provide: PopoverController, useValue: popover },
    ],
  });
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  const free = vi.fn();
  void TestBed.inject(OverlayService).whenFree().then(free);
  for (const end of [dialog.close, () => field.blur(), popover.close]) {
    await new Promise((resolve) => setTimeout(resolve));
    expect(free).not.toHaveBeenCalled();
    end();
  }
  await vi.waitFor(() => expect(free).toHaveBeenCalled());
  field.remove();
});
