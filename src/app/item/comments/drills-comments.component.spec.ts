import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { EMPTY, of } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { IDrill } from '../../core/records/drill';
import { OverlayService } from '../../ui/modal/overlay.service';
import { UserFavouritesService } from '../favourites/user-favourites.service';
import { DrillsCommentsComponent } from './drills-comments.component';
import { PageComments } from './page-comments';
import type { DrillRating } from './rating';
import { RatingsService } from './ratings.service';

const person = { userAccountId: 2, fullName: 'Maya Thornbury' };
const rating = (id: number, comment: string, more: object = {}): DrillRating => ({
  practiceVariantRatingId: id,
  rating: 3,
  rootCommentId: id + 100,
  commentText: comment,
  userAccount: person,
  comment: { commentId: id, comment, user: person, deletorDate: '', replies: [], ...more },
});

const ratings = {
  ratingsBy: vi.fn(),
  commentsOn: vi.fn(),
  reply: vi.fn(),
};
const commentDrill = vi.fn();
let dialogResult: object | undefined;
const overlays = { open: vi.fn() };

beforeEach(() => {
  vi.resetAllMocks();
  HTMLElement.prototype.scrollIntoView = vi.fn();
  HTMLElement.prototype.checkVisibility = () => true;
  overlays.open.mockImplementation(async () => ({ data: dialogResult }));
  dialogResult = undefined;
  commentDrill.mockResolvedValue(true);
  ratings.commentsOn.mockReturnValue(of(undefined, [rating(1, 'First'), rating(2, 'New!')]));
  TestBed.configureTestingModule({
    providers: [
      PageComments,
      provideTranslateService(),
      { provide: RatingsService, useValue: ratings },
      { provide: UserFavouritesService, useValue: { commentDrill } },
      {
        provide: UserAccountService,
        useValue: {
          currentUser: () => ({ user: { userAccountId: 7 } }),
          loggedInUser: of({}),
        },
      },
      { provide: OverlayService, useValue: overlays },
      { provide: NavWithParamsService, useValue: {} },
    ],
  });
});

async function open(drillComments: DrillRating[] | 'late' = [rating(1, 'First')]) {
  const { list } = TestBed.inject(PageComments);
  list.set(drillComments === 'late' ? undefined : drillComments);
  const fixture = TestBed.createComponent(DrillsCommentsComponent, {
    bindings: [
      inputBinding('drill', () => ({ practiceVariantId: 5 }) as IDrill),
      inputBinding('drillComments', list),
    ],
  });
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  const texts = () => [...page.querySelectorAll('.text')].map((text) => text.textContent?.trim());
  const field = () =>
    page.querySelector<HTMLTextAreaElement>('app-write-comment:last-of-type textarea')!;
  const type = async (text: string) => {
    field().value = text;
    field().dispatchEvent(new Event('input'));
    await fixture.whenStable();
  };
  const send = async () => {
    field().form?.dispatchEvent(new Event('submit'));
    await fixture.whenStable();
    await expect.poll(() => page.querySelector('ion-spinner')).toBeNull();
    await fixture.whenStable();
  };
  return { page, texts, field, type, send, settle: () => fixture.whenStable() };
}

it('hides deleted comments, and shows a placeholder while the list loads', async () => {
  const reply = { commentId: 9, comment: 'Gone too', deletorDate: 'yesterday' };
  const shown = rating(1, 'First', {
    replies: [reply, { ...reply, comment: 'Yes', deletorDate: '' }],
  });
  const { texts } = await open([shown, rating(2, 'Gone', { deletorDate: 'today' })]);
  expect(texts()).toEqual(['First', 'Yes']);
  const empty = await open([]);
  expect(empty.page.querySelector('.shape')).toBeNull();
  const waiting = await open('late');
  expect(waiting.page.querySelector('.shape')).not.toBeNull();
});

it.each([
  ['has already rated the drill', [rating(3, '')], true],
  ['has gone on to another page', [], false],
])('sends a comment without a question if the user %s', async (_name, own, isHere) => {
  ratings.ratingsBy.mockReturnValue(of(undefined, own));
  HTMLElement.prototype.checkVisibility = () => isHere;
  const { type, send, texts, field } = await open();
  await type('Works well');
  await send();
  expect(overlays.open).not.toHaveBeenCalled();
  expect(commentDrill).toHaveBeenCalledWith({ practiceVariantId: 5 }, undefined, 'Works well');
  expect(texts()).toEqual(['First', 'New!']);
  expect(field().value).toBe('');
});

it.each([
  ['a star or Cancel', { sendComment: true }, 1],
  ['no choice', undefined, 0],
])(
  'asks for a rating first, and sends the comment only after a choice there: %s',
  async (_choice, result, sent) => {
    ratings.ratingsBy.mockReturnValue(of(undefined, []));
    dialogResult = result;
    const { type, send, field } = await open();
    await type('Works well');
    await send();
    expect(overlays.open).toHaveBeenCalledOnce();
    expect(commentDrill).toHaveBeenCalledTimes(sent);
    expect(field().value).toBe(sent ? '' : 'Works well');
  },
);

it('keeps the text in the field when the comment could not be saved', async () => {
  ratings.ratingsBy.mockReturnValue(of(undefined, [rating(3, '')]));
  commentDrill.mockRejectedValue(new Error('500'));
  const { type, send, field, page } = await open();
  await type('Works well');
  await send();
  expect(field().value).toBe('Works well');
  expect(page.textContent).toContain('Your comment was not saved');
  expect(page.querySelector('ion-spinner')).toBeNull();
  ratings.ratingsBy.mockReturnValue(EMPTY);
  await send();
  expect(field().value).toBe('Works well');
});

it('leaves the form for another reply open when a late reply is saved', async () => {
  let save = (): void => undefined;
  ratings.reply.mockReturnValue(new Promise<void>((resolve) => (save = resolve)));
  const { page, type, field, settle } = await open([rating(1, 'First'), rating(2, 'Second')]);
  const openReply = async (index: number) => {
    page.querySelectorAll<HTMLButtonElement>('button.reply')[index].click();
    await settle();
  };
  await openReply(0);
  await type('Thank you');
  field().form?.dispatchEvent(new Event('submit'));
  await openReply(1);
  await type('So did we');
  save();
  await settle();
  expect(page.querySelectorAll('textarea')).toHaveLength(2);
  expect(field().value).toBe('So did we');
});
