/*
 * Drives the tutorial dialog through its footer buttons, from the first slide to closing.
 * `openTutorial` sets up the module, replaces what closing needs with a mock, plays the modal's
 * lifecycle call and returns helpers that read the buttons anew at each call. The tests then
 * compare button labels, since these show whether the dialog is at its start, in between or at its
 * end.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it, vi } from 'vitest';
import { defaultSettings, SETTINGS } from '../../core/settings';
import { TutorialModalComponent } from './tutorial-modal.component';

const dismiss = vi.fn();

async function openTutorial(count: number, platform = 'Mobile') {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ModalController, useValue: { getTop: async () => undefined } },
      { provide: SETTINGS, useValue: defaultSettings('https://kestrova.test') },
    ],
  });
  const fixture = TestBed.createComponent(TutorialModalComponent);
  // Closing looks for the modal around the element; this gives it an object whose `dismiss` is the
  // mock.
  fixture.nativeElement.closest = () => ({ dismiss });
  // The second slide has an empty `imageRef`, so `pictureOf` returns undefined for it and no
  // picture is drawn.
  const slides = Array.from({ length: count }, (_, index) => ({
    imageRef: index === 1 ? '' : `Drills${index}`,
    langRef: `slide${index}`,
  }));
  fixture.componentRef.setInput('tutorial', { tagName: 'drills', slides });
  fixture.componentRef.setInput('platform', platform);
  // No real modal calls this hook here, and the slides wait for the `inView` it sets.
  fixture.componentInstance.ionViewDidEnter();
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  const buttons = () => [...page.querySelectorAll<HTMLElement>('footer button')];
  // Icon buttons are known by their `aria-label`, others by their text.
  const label = (button: HTMLElement) => button.ariaLabel ?? button.textContent?.trim();
  return {
    page,
    buttons: () => buttons().map(label),
    press: async (name: string) => {
      // Waits for the button, as it may appear some time after the previous press.
      const button = await vi.waitUntil(() => buttons().find((button) => label(button) === name));
      button.click();
      await fixture.whenStable();
    },
  };
}

it('shows its slides one by one and closes after the last one', async () => {
  const { page, buttons, press } = await openTutorial(3);
  const shown = () => page.querySelector<HTMLElement>('.slide.active');
  expect(buttons()).toEqual(['Next']);
  expect(shown()?.querySelector('img')?.src).toBe(
    'https://kestrova.test/kv2020/tutorials/Drills0Mobile.png',
  );
  await press('Next');
  await expect.poll(buttons).toEqual(['Back', 'Next']);
  expect(shown()?.querySelector('img')).toBeNull();
  expect(shown()?.textContent).toContain('onboarding.slide1.heading');
  await press('Next');
  await expect.poll(buttons).toEqual(['Back', 'onboarding.done']);
  await press('Back');
  await expect.poll(buttons).toEqual(['Back', 'Next']);
  await press('Next');
  await press('onboarding.done');
  expect(dismiss).toHaveBeenCalledWith(undefined);
});

it('shows one wide button for a single slide, and only the close button if there is none', async () => {
  const { page, buttons } = await openTutorial(1);
  expect(buttons()).toEqual(['onboarding.done']);
  expect(page.querySelector('.onlyDone')).not.toBeNull();
  // TestBed can't be configured again once it has created a component, so the second
  // `openTutorial` needs a fresh module.
  TestBed.resetTestingModule();
  const empty = await openTutorial(0);
  expect(empty.buttons()).toEqual([]);
  // The one button left on the whole page is outside the footer.
  expect(empty.page.querySelectorAll('button').length).toBe(1);
});
