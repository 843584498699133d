/*
 * Checks the header of the media browser and the flags it hands to the viewer, for each kind of
 * related item. The real viewer is swapped for an empty one that keeps its inputs, and a plain
 * element plays the modal's navigation stack. That stack must be in the document before
 * `ionViewDidEnter` runs, because the browser finds it by id.
 */
import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { afterEach, expect, it } from 'vitest';
import type { MoreProps } from '../content-item';
import { VirtualContentSwiperComponent } from '../virtual-content-swiper.component';
import { MediaBrowserComponent } from './media-browser.component';
import type { RelatedTo } from './related-to';

/**
 * Has the selector of the real viewer, so the browser's template binds to it unchanged.
 */
@Component({ selector: 'app-virtual-content-swiper', template: '' })
class FakeViewerComponent {
  readonly content = input<unknown>();
  readonly initialIndex = input<number>();
  readonly moreProps = input<MoreProps>();
}

// The stack is outside the fixture; left behind, it would answer the next case with its own
// `canGoBack`.
afterEach(() => document.getElementById('relatedModal')?.remove());

const folder = (more: object): RelatedTo => ({
  type: 'folder',
  folder: { folderName: 'Pre-season', ...more },
});

// `shown` lists the selectors that must match, joined by spaces in the order of `possible`; it
// isn't one nested selector. An empty text means a header with none of them, even where going back
// is possible.
it.each<[string, RelatedTo, canGoBack: boolean, shown: string, props: MoreProps]>([
  ['a thread', { type: 'answer', answer: { title: 'Why?' } }, false, '.spacer .kind', {}],
  ['a profile over a page', { type: 'profile' }, true, 'button[aria-label=Back]', {}],
  ['a folder', folder({}), false, '.spacer .kind', { sportHub: true }],
  [
    'a folder with a picture',
    folder({ icon: '/a.png' }),
    false,
    '.spacer .picture',
    { sportHub: true },
  ],
  [
    'a designed folder',
    folder({ bespokeClass: 'webinars' }),
    true,
    '',
    { sportHub: true, noInteraction: true },
  ],
])('shows a header that fits %s', async (_name, relatedTo, canGoBack, shown, props) => {
  const stack = Object.assign(document.createElement('div'), { canGoBack: async () => canGoBack });
  stack.id = 'relatedModal';
  document.body.append(stack);
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: ModalController, useValue: {} }],
  });
  // Must come before `createComponent`, which fixes the imports in use.
  TestBed.overrideComponent(MediaBrowserComponent, {
    remove: { imports: [VirtualContentSwiperComponent] },
    add: { imports: [FakeViewerComponent] },
  });
  const browser = TestBed.createComponent(MediaBrowserComponent);
  browser.componentRef.setInput('relatedTo', relatedTo);
  browser.componentRef.setInput('content', []);
  // Called by hand, as no Ionic page is there to do it; awaiting it makes sure `canGoBack` is set.
  await browser.componentInstance.ionViewDidEnter();
  await browser.whenStable();
  const page: HTMLElement = browser.nativeElement;
  const possible = ['button[aria-label=Back]', '.spacer', '.kind', '.picture'];
  expect(possible.filter((one) => page.querySelector(one)).join(' ')).toBe(shown);
  const viewer = browser.debugElement.query((one) => one.name === 'app-virtual-content-swiper');
  expect(viewer.componentInstance.moreProps()).toEqual({ inMediaBrowser: true, ...props });
});
