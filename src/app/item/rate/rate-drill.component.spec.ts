/*
 * Drives the rating dialog through its rendered page, with the services for favourites, account,
 * thumbnails and toasts replaced by fakes. A helper opens a dialog inside a fake modal whose
 * dismissal destroys the fixture, so code that runs after closing is exercised too. The tests
 * follow the path from stars to comment: rating once, checking the text, keeping a draft between
 * dialogs, and failures before or after the dialog has closed.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import type { IDrill } from '../../core/records/drill';
import { ThumbnailService } from '../../core/thumbnail.service';
import { ToastService } from '../../core/toast.service';
import { UserFavouritesService } from '../favourites/user-favourites.service';
import { RateDrillComponent } from './rate-drill.component';

const favourites = { rateDrill: vi.fn(), commentDrill: vi.fn() };
const dismiss = vi.fn(async () => true);
const presentToast = vi.fn();
const drill = { practiceVariantId: 5, pracTitle: 'Gates' } as IDrill;

beforeEach(() => {
  // Resetting clears recorded calls and the implementations set by earlier tests, such as the
  // rejected comment, so the defaults below have to be set after it.
  vi.resetAllMocks();
  favourites.rateDrill.mockResolvedValue(true);
  favourites.commentDrill.mockResolvedValue(true);
  const account = {
    currentUser: () => ({ user: {} }),
    loggedInUser: of({ user: { userAccountId: 7 } }),
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: UserFavouritesService, useValue: favourites },
      { provide: UserAccountService, useValue: account },
      { provide: ThumbnailService, useValue: { buildImageUrl: () => undefined } },
      { provide: ToastService, useValue: { presentToast } },
    ],
  });
});

async function open(afterComment = false) {
  const fixture = TestBed.createComponent(RateDrillComponent);
  // The fixture is not inside a modal, so closest() is replaced on the host to return this one. It
  // is a real element because the dialog also toggles a class on it.
  const modal = Object.assign(document.createElement('ion-modal'), { dismiss });
  fixture.nativeElement.closest = () => modal;
  fixture.componentRef.setInput('drill', drill);
  fixture.componentRef.setInput('afterComment', afterComment);
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  const dialog = fixture.componentInstance;
  const type = async (text: string) => {
    const field = page.querySelector('textarea')!;
    field.value = text;
    field.dispatchEvent(new Event('input'));
    await fixture.whenStable();
  };
  const submit = () => page.querySelector<HTMLButtonElement>('[type=submit]');
  // Closing destroys the dialog, as in the app.
  dismiss.mockImplementation(async () => {
    fixture.destroy();
    return true;
  });
  return { dialog, page, type, submit, settle: () => fixture.whenStable() };
}

it('saves only the first of two quick ratings, then a comment of valid length', async () => {
  const { dialog, page, type, submit, settle } = await open();
  // Both calls start before either save settles. The first sets newRating synchronously, so the
  // second returns at once and only the score 4 reaches the service.
  await Promise.all([dialog.rateMe(4), dialog.rateMe(2)]);
  await settle();
  expect(favourites.rateDrill.mock.calls).toEqual([[drill, undefined, 4, false]]);
  expect(page.querySelector('[aria-label="4 of 5 stars"]')).not.toBeNull();
  // Valid lengths run from 6 to 200 inclusive, so each limit is tried together with its nearest
  // refused neighbour, 5 and 201.
  for (const [length, isRefused] of [
    [5, true],
    [6, false],
    [200, false],
    [201, true],
  ] as const) {
    await type('x'.repeat(length));
    expect(submit()?.disabled, `${length} characters`).toBe(isRefused);
  }
  await type('To the last letter');
  await dialog.postComment();
  expect(favourites.commentDrill).toHaveBeenCalledWith(drill, undefined, 'To the last letter');
  expect(dismiss).toHaveBeenCalledWith({ updateComments: true });
});

it('keeps a half-written comment until it is saved', async () => {
  const reopen = async () => {
    const opened = await open();
    await opened.dialog.rateMe(4);
    await opened.settle();
    return { ...opened, text: opened.page.querySelector('textarea')?.value };
  };
  const { type, dialog } = await reopen();
  await type('Worked well with');
  // Cancelling destroys the fixture, so the text found by the next dialog must have been kept
  // outside the component.
  await dialog.cancel();
  const next = await reopen();
  expect(next.text).toBe('Worked well with');
  // Nothing is typed here: the restored draft itself is sent. Saving then empties the draft, which
  // is why the third dialog starts blank.
  await next.dialog.postComment();
  expect((await reopen()).text).toBe('');
});

it('stays open with the text when the comment was not saved', async () => {
  favourites.commentDrill.mockRejectedValue(new Error('500'));
  const { dialog, page, type, settle } = await open();
  await dialog.rateMe(5);
  await settle();
  await type('Works well');
  await dialog.postComment();
  await settle();
  expect(dismiss).not.toHaveBeenCalled();
  expect(page.querySelector('textarea')?.value).toBe('Works well');
  expect(page.textContent).toContain('Your comment was not saved');
  // The busy state has to end after a failure too, or the user could not send the text again.
  expect(page.querySelector('ion-spinner')).toBeNull();
});

it.each([
  { stars: 'taken', toasts: [] },
  { stars: 'refused', toasts: ['Your rating was not saved. Please try again.'] },
])(
  'closes before the rating is saved if a comment is waiting, and the rating is $stars',
  async (one) => {
    favourites.rateDrill.mockImplementation(async () => {
      // The timer holds the save back until the dialog has closed, so a refusal arrives when the
      // component is already destroyed and has to appear as a toast.
      await new Promise((done) => setTimeout(done));
      if (one.stars === 'refused') throw new Error('500');
    });
    const { dialog } = await open(true);
    await dialog.rateMe(3);
    expect(dismiss).toHaveBeenCalledWith({ sendComment: true });
    // rateMe waits for the save as well as the closing, so the toasts are complete here. Only the
    // text of each is compared.
    expect(presentToast.mock.calls.map(([text]) => text)).toEqual(one.toasts);
  },
);
