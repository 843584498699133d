import { Component, input, output } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, of, Subject } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import { AnalyticsService } from '../core/analytics.service';
import { PlayerRegistryService } from '../core/player-registry.service';
import { FooterNavService } from '../frame/footer-nav.service';
import { CarouselComponent } from '../ui/carousel/carousel.component';
import { FabService } from '../ui/fab.service';
import { OverlayService } from '../ui/modal/overlay.service';
import type { ContentItem, MoreProps, SlideRenderedEvent } from './content-item';
import { reportSlide } from './report-slide';
import { VIEWER_SECTIONS } from './sections';
import { VirtualContentSwiperComponent } from './virtual-content-swiper.component';

/** Calls to services outside the viewer, in order. */
let log: string[];

@Component({ template: '' })
class FakeSlideComponent {
  readonly item = input.required<ContentItem>();
  readonly render = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();

  constructor() {
    reportSlide(this.render, this.slideRendered, () => {
      const isAdvert = this.item().contentType === 'Advert';
      return { heading: 'x', contentType: isAdvert ? 'Advert' : 'session' };
    });
  }
}

class FakeOpener {
  setCurrentIndex = (index: number) => log.push(`index ${index} at ${location.pathname}`);
}

let resize: (width: number) => void;
let hasSwiped: boolean;

beforeEach(() => {
  log = [];
  hasSwiped = false;
  history.replaceState(null, '', '/app/start');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  // With reduced motion, the carousel reports a new slide at once.
  vi.stubGlobal('matchMedia', (query: string) =>
    Object.assign(new EventTarget(), { matches: query.includes('motion') }),
  );
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(notify: (entries: object[]) => void) {
        resize = (width) => notify([{ contentRect: { width } }]);
      }
      observe = () => undefined;
      disconnect = () => undefined;
    },
  );
  const slide = async () => FakeSlideComponent;
  const opener = async () => FakeOpener;
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      FakeOpener,
      {
        provide: VIEWER_SECTIONS,
        useValue: {
          slides: { DRILL: slide, SKETCH: slide, SESSION: slide, Advert: slide },
          openers: { parentFolder: opener, inPlans: opener },
        },
      },
      { provide: UserAccountService, useValue: { currentUser: () => ({ user: {} }) } },
      { provide: NavController, useValue: {} },
      { provide: OverlayService, useValue: { whenFree: async () => undefined } },
      { provide: Platform, useValue: { is: (name: string) => name !== 'desktop' } },
      {
        provide: LoadingController,
        useValue: {
          create: async () => ({
            present: async () => {
              await new Promise((resolve) => setTimeout(resolve, 50));
              log.push('hint');
            },
            onDidDismiss: async () => undefined,
          }),
        },
      },
      {
        provide: UserActionService,
        useValue: {
          hasAction: () => of(hasSwiped && { latestDate: 1 }),
          recordUserAction: (name: string) => log.push(name),
        },
      },
      {
        provide: AnalyticsService,
        useValue: {
          trackPageView: (path: string) => log.push(`view ${path}`),
          trackFakePage: (path: string) => log.push(`feed ${path}`),
          logEvent: (name: string) => log.push(name),
        },
      },
      { provide: PlayerRegistryService, useValue: { pauseCurent: () => undefined } },
      {
        provide: FabService,
        useValue: { setVisilibility: (to: string) => log.push(`menu ${to}`) },
      },
    ],
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Time in ms until the neighbours of the shown slide are rendered, too. */
const BESIDE = 300;

type Viewer = ComponentFixture<VirtualContentSwiperComponent>;

async function open(
  content: ContentItem[],
  moreProps: MoreProps,
  inputs: Record<string, unknown> = {},
): Promise<Viewer> {
  const viewer = TestBed.createComponent(VirtualContentSwiperComponent);
  const all = { content, moreProps, ...inputs };
  for (const [name, value] of Object.entries(all)) viewer.componentRef.setInput(name, value);
  await settle(viewer);
  return viewer;
}

async function settle(viewer: Viewer, ms = 0): Promise<void> {
  for (let round = 0; round < 3; round++) {
    viewer.detectChanges();
    await vi.advanceTimersByTimeAsync(round ? 0 : ms);
  }
}

const carousel = (viewer: Viewer): CarouselComponent<ContentItem> =>
  viewer.debugElement.query((one) => one.componentInstance instanceof CarouselComponent)
    ?.componentInstance;
/** Returns the indexes of the slides that exist, with the active one in brackets. */
const slides = (viewer: Viewer): string =>
  viewer.debugElement
    .queryAll((one) => one.name === 'app-slide')
    .map(({ componentInstance: slide }) => (slide.render() ? `[${slide.index()}]` : slide.index()))
    .join(' ');

const items = (
  contentType: string,
  count: number,
  record: (index: number) => object = () => ({}),
) =>
  Array.from({ length: count }, (_, index) => ({
    contentType,
    content: { practiceVariantId: index, ...record(index) },
  }));

it('renders the first slide alone and then prepares its neighbours', async () => {
  const viewer = await open(items('SKETCH', 9), { fromNewsfeed: true }, { initialIndex: 3 });
  expect(slides(viewer)).toBe('[3]');
  // Opening the viewer at a slide is logged, but doesn't count as a swipe.
  expect(log).toEqual(['swiped_trending_content']);
  await settle(viewer, 300);
  expect(log.slice(1)).toEqual(['feed /newsfeed/3']);
  expect(slides(viewer)).toBe('2 [3] 4');
  viewer.componentInstance.next();
  await settle(viewer, 500);
  expect(slides(viewer)).toBe('3 [4] 5');
  expect(log).toContain('slideContent');
});

it('reports nothing about the first item until the user moves on', async () => {
  const listener = new BehaviorSubject(-7);
  await open(items('SESSION', 3), { inPlans: true }, { swiperListener: listener });
  expect([log, listener.value, location.pathname]).toEqual([[], -7, '/app/start']);
});

it('notifies the drills section before the address changes, and not at all for adverts', async () => {
  const drills = items('DRILL', 4, (index) => ({ linkHref: `drills/a/b/${index}.jsp` }));
  const viewer = await open(drills, { parentFolder: 'drills/a/b' });
  for (let step = 0; step < 3; step++) {
    viewer.componentInstance.next();
    await settle(viewer);
  }
  expect(log.filter((line) => /index|view/.test(line))).toEqual([
    'index 1 at /app/start',
    'view /advertShown',
    'index 2 at /kv/app/drills/a/b/1.jsp',
    'view /advertShown',
  ]);
  expect(location.pathname).toBe('/kv/app/drills/a/b/2.jsp');
});

it('changes the address to that of the shown plan', async () => {
  const plans = items('SESSION', 2, () => ({ publishedSessionUrl: '/drills/sessions/a.html' }));
  const viewer = await open(plans, { inPlans: true });
  viewer.componentInstance.next();
  await settle(viewer);
  expect(log).toEqual(['index 1 at /app/start', 'view /app/sessions/a.html']);
  expect(location.pathname).toBe('/kv/app/sessions/a.html');
});

it("uses the community page's own indexes beside a sketch opened by link, also after the list has grown", async () => {
  const listener = new BehaviorSubject(-1);
  const growth = new Subject<ContentItem[]>();
  const [linked, ...own] = items('SKETCH', 7);
  const viewer = await open(
    [linked, ...own.slice(0, 3)],
    { fromCommunity: true, urlSketch: true },
    { swiperListener: listener, contentObservable: growth },
  );
  viewer.componentInstance.ionViewDidEnter();
  viewer.componentInstance.next();
  await settle(viewer);
  expect([listener.value, carousel(viewer).index()]).toEqual([0, 1]);
  growth.next(own);
  await settle(viewer);
  expect(carousel(viewer).items()).toEqual([linked, ...own]);
  expect(carousel(viewer).pagination()).toBe('fraction');
  listener.next(4);
  await settle(viewer);
  expect(carousel(viewer).items()[carousel(viewer).index()]).toBe(own[4]);
  viewer.componentInstance.slideTo(0);
  expect(listener.value).toBe(-1);
});

it('hides the floating menu while an advert is visible', async () => {
  const list = [...items('DRILL', 1), { contentType: 'Advert' }];
  const viewer = await open(list, {});
  await settle(viewer, 300);
  viewer.componentInstance.next();
  await settle(viewer, 500);
  expect(log.filter((line) => line.startsWith('menu'))).toEqual(['menu hidden']);
  for (const [width, menu] of [
    [390, 'hidden'],
    [0, 'visible'],
    [390, 'hidden'],
  ] as const) {
    resize(width);
    expect(log.at(-1)).toBe(`menu ${menu}`);
  }
  viewer.destroy();
  expect(log.at(-1)).toBe('menu visible');
});

it('stops a video when another page covers the viewer, not when its width changes', async () => {
  await open(items('SKETCH', 1), { fromFolders: true });
  const pause = vi.spyOn(TestBed.inject(PlayerRegistryService), 'pauseCurent');
  resize(390);
  resize(844);
  expect(pause).not.toHaveBeenCalled();
  resize(0);
  expect(pause).toHaveBeenCalledOnce();
});

it.each([
  ['a shorter list', items('SKETCH', 2), 4, '0 [1]'],
  ['another start', items('SKETCH', 6), 1, '0 [1] 2'],
  ['the same start', items('SKETCH', 6), 4, '3 [4] 5'],
])(
  'shows the right slide after the opener passes %s',
  async (_name, content, initialIndex, expected) => {
    const viewer = await open(items('SKETCH', 5), {}, { initialIndex: 4 });
    viewer.componentRef.setInput('initialIndex', initialIndex);
    viewer.componentRef.setInput('content', content);
    await settle(viewer, BESIDE);
    expect(slides(viewer)).toBe(expected);
  },
);

it('keeps its footer when a dialog with another viewer closes', async () => {
  const viewer = await open(items('DRILL', 2), { parentFolder: 'drills/a' });
  const dialog = await open(items('DRILL', 2), { fromRelated: true });
  dialog.destroy();
  await settle(viewer);
  expect(viewer.nativeElement.querySelector('.foot').className).toBe('foot');
});

it('shows the footer of several items in a dialog, but never one for the single item below', async () => {
  const viewer = await open(items('DRILL', 1), {});
  resize(390);
  const footer = TestBed.inject(FooterNavService);
  const dialog = await open(items('DRILL', 2), { fromRelated: true });
  await settle(viewer);
  await settle(dialog);
  expect(dialog.nativeElement.querySelector('.foot').className).toBe('foot');
  dialog.destroy();
  for (const deltaY of [5, -5]) footer.onScroll({ detail: { deltaY } });
  await settle(viewer);
  expect(viewer.nativeElement.querySelector('.foot').className).toContain('gone');
});

it('shows a record of an unknown kind as JSON', async () => {
  const viewer = await open(
    [{ contentType: 'UNKNOWN', content: { odd: 1 } }, ...items('SKETCH', 1)],
    {},
  );
  expect(viewer.nativeElement.querySelector('pre').textContent).toContain('"odd": 1');
  viewer.componentInstance.next();
  await settle(viewer, BESIDE);
  expect(slides(viewer)).toBe('0 [1]');
});

it('shows the swipe hint every six minutes until the user has swiped', async () => {
  const hints = () => log.filter((line) => line === 'hint').length;
  for (const [minutes, swiped, expected] of [
    [0, false, 1],
    [2, false, 1],
    [7, false, 2],
    [7, true, 2],
  ] as const) {
    vi.setSystemTime(Date.now() + minutes * 60_000);
    hasSwiped = swiped;
    const viewer = await open(items('SKETCH', 2), {});
    await settle(viewer, 1100);
    expect(hints()).toBe(expected);
  }
});
