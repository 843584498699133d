/*
 * Runs the service against plain elements in place of real toasts. As in the page, a created toast
 * joins the document at once, while presenting it only sets a flag.
 */
import { TestBed } from '@angular/core/testing';
import { ToastController } from '@ionic/angular/toast-controller';
import { beforeEach, expect, it } from 'vitest';
import { ToastService } from './toast.service';

let toasts: ToastService;

beforeEach(() => {
  document.body.replaceChildren();
  const create = async (options: object) => {
    let isPresented = false;
    const toast = Object.assign(document.createElement('ion-toast'), options, {
      present: async () => void (isPresented = true),
      // Dismissing a toast that was never presented leaves it on the page, so an offer withdrawn
      // early has to be removed by the service itself.
      dismiss: async () => void (isPresented && toast.remove()),
    });
    document.body.append(toast);
    return toast;
  };
  TestBed.configureTestingModule({
    providers: [{ provide: ToastController, useValue: { create } }],
  });
  toasts = TestBed.inject(ToastService);
});

const shown = async () => {
  // The service doesn't wait for the former toast's dismissal, so pending promises get a turn
  // first.
  await new Promise((resolve) => setTimeout(resolve));
  return [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
};

it('shows a message once when several parts of the page fail at once', async () => {
  // All three toasts are on the page before the first comparison: the second goes as a duplicate
  // of the third, which then dismisses "Saved".
  await Promise.all(['Saved', 'Not loaded', 'Not loaded'].map((text) => toasts.presentToast(text)));
  expect(await shown()).toEqual(['Not loaded']);
});

it('does not show an offer that was withdrawn before it appeared', async () => {
  const answer = toasts.offer('a.png', 'Not uploaded', 'Try again', 'failure');
  toasts.takeBack('failure');
  expect([await answer, await shown()]).toEqual([false, []]);
});
