import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, throwError } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import type { UserDetails } from '../../account/user-details';
import { ApiService } from '../../core/api.service';
import { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { SectionServices } from '../../frame/sections';
import { NoticeService } from '../../ui/notice.service';
import { marksOf } from '../interaction/menu-item';
import type { FavouriteLists, UserFavourites } from './user-favourites';
import { UserFavouritesService } from './user-favourites.service';

const drill = { practiceVariantId: 5, pracTitle: 'Rondo' } as IDrill;
const sketch = Object.assign(new CustomPracticeBean(), { customPracticeId: 9 });
const api = { getKv: vi.fn(), getKvText: vi.fn() };
const show = vi.fn();
const getlevelUp = vi.fn();
let currentSport: BehaviorSubject<{ sportCodeId: number }>;
let loggedInUser: BehaviorSubject<UserDetails>;
let service: UserFavouritesService;
let record: UserFavourites | undefined;

function start(lists: FavouriteLists): void {
  api.getKv.mockReturnValue(of(lists));
  service = TestBed.inject(UserFavouritesService);
  service.getMyFavourites().subscribe((value) => (record = value));
}

beforeEach(() => {
  vi.resetAllMocks();
  currentSport = new BehaviorSubject({ sportCodeId: 1001 });
  loggedInUser = new BehaviorSubject({ user: { userAccountId: 41 } } as UserDetails);
  const account = {
    sportService: { currentSport },
    loggedInUser,
    currentUser: () => loggedInUser.value,
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: api },
      { provide: UserAccountService, useValue: account },
      { provide: UserActionService, useValue: { recordUserAction: vi.fn() } },
      { provide: NoticeService, useValue: { show } },
      { provide: SectionServices, useValue: { get: async () => ({ getlevelUp }) } },
    ],
  });
});

it('after removal from the favourites, keeps a rated drill and drops an unrated sketch', async () => {
  start({ drills: [{ ...drill, userRating: { rating: 4 } }], chalkboards: [] });
  api.getKvText.mockReturnValue(of('done'));
  const withTextId = { ...drill, practiceVariantId: '5' as never };
  await service.addToFavourites(5, withTextId);
  await service.favThis(9, sketch);
  expect(record?.favourites.drills?.[0].userRating?.favouriteTimestamp).toBeGreaterThan(0);
  expect(record?.favourites.chalkboards).toHaveLength(1);
  await service.removeFromFavourites(5, drill);
  await service.unFavThis(9, sketch);
  expect(record?.favourites.drills).toMatchObject([
    { userRating: { rating: 4, favouriteTimestamp: -1 } },
  ]);
  expect(record?.favourites.chalkboards).toEqual([]);
  expect(getlevelUp).toHaveBeenCalledTimes(2);
});

it('begins with empty lists if the reply has none', async () => {
  start({});
  api.getKvText.mockReturnValue(of('done'));
  await service.favThis(9, sketch);
  expect(record?.favourites).toMatchObject({ drills: [], chalkboards: [{ customPracticeId: 9 }] });
});

it("remembers a favourite of another sport, but doesn't list it", async () => {
  start({ drills: [] });
  api.getKvText.mockReturnValue(of('done'));
  const other = { ...drill, sportCodeId: 1002 };
  const marks = () => marksOf(record, { drill: other }).isFavourite;
  await service.addToFavourites(5, other);
  expect([record?.favourites.drills, marks()]).toEqual([[], true]);
  await service.removeFromFavourites(5, other);
  expect(marks()).toBe(false);
});

it('stores the rating and comment that the server returns', async () => {
  start({ drills: [] });
  api.getKvText.mockReturnValue(of("{rating: 5, ratingDate: 'today', favouriteTimestamp: -1}"));
  await service.rateDrill(drill, undefined, 5, true);
  expect(record?.favourites.drills).toMatchObject([
    { userRating: { rating: 5, favouriteTimestamp: -1 } },
  ]);
  expect(show).not.toHaveBeenCalled();
  const text = 'Try & pass: no role is fixed';
  api.getKvText.mockReturnValue(of(`{comment: "${text}", commentId: 3}`));
  await service.commentDrill(drill, undefined, text);
  expect(api.getKvText.mock.lastCall?.[1]).toMatchObject({ comment: text });
  expect(record?.favourites.drills?.[0].userRating?.commentText).toBe(text);
});

it.each([
  ['a failed request', throwError(() => 500)],
  ['a refusal', of('error')],
  ['a lost sign-in', of('no role')],
  ['a page', of('<html></html>')],
])('rejects on %s and changes nothing', async (_, reply) => {
  start({ drills: [{ ...drill, userRating: {} }] });
  api.getKvText.mockReturnValue(reply);
  vi.spyOn(console, 'error').mockReturnValue();
  await expect(service.rateDrill(drill, undefined, 3)).rejects.toBeDefined();
  await expect(service.commentDrill(drill, undefined, 'Good')).rejects.toBeDefined();
  expect(record?.favourites.drills).toEqual([{ ...drill, userRating: {} }]);
  expect(show).not.toHaveBeenCalled();
});

it('loads the lists as soon as the user is known', () => {
  loggedInUser.next({});
  start({ drills: [drill] });
  expect(record).toBeUndefined();
  loggedInUser.next({ user: { userAccountId: 41 } } as UserDetails);
  expect(record?.favourites.drills).toEqual([drill]);
});

it('ignores the lists of a sport that the user has left', () => {
  start({ drills: [] });
  const late = new BehaviorSubject<FavouriteLists | undefined>(undefined);
  api.getKv.mockReturnValueOnce(late).mockReturnValue(of({ drills: [drill] }));
  currentSport.next({ sportCodeId: 1002 });
  currentSport.next({ sportCodeId: 1011 });
  late.next({ drills: [] });
  expect(record).toMatchObject({ sportCodeId: 1011, favourites: { drills: [drill] } });
});

it("after a change of sport, doesn't add a favourite to the old sport's lists", async () => {
  start({ drills: [] });
  const held = record;
  const late = new BehaviorSubject<FavouriteLists | undefined>(undefined);
  api.getKv.mockReturnValue(late);
  currentSport.next({ sportCodeId: 1002 });
  api.getKvText.mockReturnValue(of('done'));
  await service.addToFavourites(5, drill);
  expect(held?.favourites.drills).toEqual([]);
  late.next({ drills: [drill] });
  expect(record).toMatchObject({ sportCodeId: 1002, favourites: { drills: [drill] } });
});

it("updates the average stars on a drawing's card after the user has rated it", async () => {
  start({ drills: [], chalkboards: [{ ...sketch, rating: 2 }] });
  api.getKv.mockReturnValue(of({ rating: 3.5 }));
  api.getKvText.mockReturnValue(of('{"rating": 5}'));
  await service.rateDrill(undefined, sketch, 5);
  await expect.poll(() => record?.favourites.chalkboards?.[0].rating).toBe(3.5);
  expect(record?.favourites.chalkboards?.[0].userRating?.rating).toBe(5);
});
