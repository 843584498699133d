/*
 * Checks how `loadChalkboard` ends when a drawing has no template: with false and a message if the
 * user is still waiting, with undefined and no message if they have left. The read is a promise
 * that the test settles by hand, so that the Escape key can come while it is still running.
 */
import { TestBed } from '@angular/core/testing';
import { LoadingController } from '@ionic/angular/loading-controller';
import { of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { ToastService } from '../core/toast.service';
import { FoldersService } from '../folders/folders.service';
import { ChalkBoardService } from './chalk-board.service';
import { ChalkboardUtilsService } from './chalkboard-utils.service';
import { StoredDrawingService } from './keeping/stored-drawing.service';

it.each([
  ['is reported while the user waits for it', false],
  ['is not reported after the user has pressed Back', true],
])('a drawing that does not load %s', async (_, hasLeft) => {
  // A real element, because the test dispatches a key event on it.
  const overlay = Object.assign(document.createElement('div'), {
    present: async () => undefined,
    dismiss: async () => true,
  });
  // Does nothing until `read` runs and replaces it, so the test must wait for that call before it
  // uses `fail`.
  let fail: (reason: 'no template') => void = () => undefined;
  const read = vi.fn(() => new Promise((resolve) => (fail = resolve)));
  const presentToastWithOptions = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: { loggedInUser: of({ user: {} }) } },
      { provide: LoadingController, useValue: { create: async () => overlay } },
      { provide: StoredDrawingService, useValue: { read } },
      { provide: ToastService, useValue: { presentToastWithOptions } },
      { provide: FoldersService, useValue: {} },
      { provide: ChalkBoardService, useValue: {} },
    ],
  });
  const opened = TestBed.inject(ChalkboardUtilsService).loadChalkboard(7);
  await vi.waitFor(() => expect(read).toHaveBeenCalled());
  if (hasLeft) overlay.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  // Lets pending promise callbacks run, so that the key press has taken effect before the read
  // ends.
  await new Promise((resolve) => setTimeout(resolve));
  fail('no template');
  expect(await opened).toBe(hasLeft ? undefined : false);
  // Gives a late message time to appear; otherwise a count of 0 would prove little.
  await new Promise((resolve) => setTimeout(resolve));
  expect(presentToastWithOptions).toHaveBeenCalledTimes(hasLeft ? 0 : 1);
});
