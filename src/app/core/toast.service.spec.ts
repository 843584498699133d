import { TestBed } from '@angular/core/testing';
import { ToastController } from '@ionic/angular/toast-controller';
import { expect, it } from 'vitest';
import { ToastService } from './toast.service';

it('says once what fails in several places at once', async () => {
  document.body.replaceChildren();
  const create = async (options: object) => {
    const toast = Object.assign(document.createElement('ion-toast'), options, {
      present: async () => undefined,
      dismiss: async () => toast.remove(),
    });
    document.body.append(toast);
    return toast;
  };
  TestBed.configureTestingModule({
    providers: [{ provide: ToastController, useValue: { create } }],
  });
  const toasts = TestBed.inject(ToastService);
  await Promise.all(['Saved', 'Not loaded', 'Not loaded'].map((text) => toasts.presentToast(text)));
  await new Promise((resolve) => setTimeout(resolve));
  const shown = [...document.querySelectorAll('ion-toast')].map(({ message }) => message);
  expect(shown).toEqual(['Not loaded']);
});
