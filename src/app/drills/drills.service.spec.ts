import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiService } from '../core/api.service';
import { FeedbackService } from '../core/diagnostics/feedback.service';
import { DrillsService } from './drills.service';

const hockey = { sportCodeId: 1001, drillsDirectory: 'Hockey' };
const netball = { sportCodeId: 1002, drillsDirectory: 'Netball' };
const hockeyList =
  "[{type: 'mainHeading', catTitle: 'Skills'}, {catTitle: 'Passing', catFolder: 'passing'}]";

let replies: Record<string, Subject<string>>;
let drills: DrillsService;
const asked = vi.fn();
const sendFeedback = vi.fn();

beforeEach(() => {
  replies = {};
  vi.clearAllMocks();
  const getKvText = (path: string, params: string) => {
    asked(path, params);
    return (replies[path] ??= new Subject<string>());
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKvText } },
      { provide: FeedbackService, useValue: { sendFeedback } },
    ],
  });
  drills = TestBed.inject(DrillsService);
});
afterEach(() => vi.unstubAllGlobals());

function answer(path: string, text: string): void {
  replies[path].next(text);
  delete replies[path];
}

function latest<T>(stream: { subscribe(next: (value: T) => void): unknown }): () => T {
  let value: T;
  stream.subscribe((next) => (value = next));
  return () => value;
}

it('shows the categories of the sport requested last, and loads each sport only once', async () => {
  const shown = latest(drills.getCurrentSportCategory());
  drills.loadSportCategories(hockey);
  drills.loadSportCategories(netball);
  answer('drills/Netball/catJSON.js', '[]');
  answer('drills/Hockey/catJSON.js', hockeyList);
  expect([shown(), drills.sportCatsSport]).toEqual([[], 1002]);
  const passing = drills.getCatFromHypenString('passing', 1001);
  drills.loadSportCategories(hockey);
  expect((await passing)?.catTitle).toBe('Passing');
  expect(latest(drills.getCurrentOpenCatIndex())()).toBe(1);
  expect(asked).toHaveBeenCalledTimes(2);
});

it("reopens a sport's last drill only at the address where the user left it", async () => {
  drills.loadSportCategories(hockey);
  answer('drills/Hockey/catJSON.js', hockeyList);
  const states = [latest(drills.getChildOpen()), latest(drills.getSubChildOpen())];
  drills.setCurrentIndex(0);
  drills.loadSportCategories(hockey);
  expect(states.map((state) => state())).toEqual(['open', 'open']);
  drills.recentDrill.url = 'elsewhere';
  drills.loadSportCategories(hockey);
  expect(states.map((state) => state())).toEqual(['', '']);
  expect(await drills.getCatFromHypenString('gone', 1001)).toBeUndefined();
  expect(latest(drills.getCurrentOpenCatIndex())()).toBe(-1);
});

it('shows the drills of the category requested last, and reports an empty category once', () => {
  drills.loadSportCategories(hockey);
  answer('drills/Hockey/catJSON.js', hockeyList);
  const shown = latest(drills.getCurrentCatPractices());
  drills.updateCurrentCatPractices('/old');
  drills.updateCurrentCatPractices('/new');
  answer('/new', '{practices: [{practiceVariantId: 2, drillCategoryFolder: "passing"}]}');
  answer('/old', '{practices: [{practiceVariantId: 1}]}');
  expect(shown()).toMatchObject([{ practiceVariantId: 2 }]);
  expect([drills.practicesIndex, latest(drills.getCurrentOpenCatIndex())()]).toEqual(['/new', 1]);
  for (let time = 0; time < 2; time++) {
    drills.updateCurrentCatPractices('/empty');
    answer('/empty', '{practices: []}');
  }
  expect(sendFeedback.mock.calls).toEqual([['BROKEN KESTROVA CAT', '/empty']]);
});

it.each([
  [767, 3],
  [768, -1],
])('after a drill is closed in a window of %s px, the open index is %s', (width, index) => {
  vi.stubGlobal('innerWidth', width);
  drills.setSubChildOpen('open');
  expect(latest(drills.getChildOpen())()).toBe('open');
  drills.setCurrentIndex(3);
  drills.setSubChildOpen('');
  expect(latest(drills.getCurrentOpenDrillIndex())()).toBe(index);
  expect(drills.recentDrill.drillIndex).toBe(3);
});
