import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import type { Observable } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ContentService } from './content.service';
import { FabService } from '../ui/fab.service';
import { FooterNavService } from './footer-nav.service';

let top: object | undefined;

beforeEach(() => {
  vi.useFakeTimers();
  top = undefined;
  const modals = { provide: ModalController, useValue: { getTop: async () => top } };
  TestBed.configureTestingModule({ providers: [modals] });
});
afterEach(() => vi.useRealTimers());

function record<T>(stream: Observable<T>): T[] {
  const values: T[] = [];
  stream.subscribe((value) => values.push(value));
  return values;
}

it('shows the floating menu again only when nothing lies over the page', async () => {
  const fab = TestBed.inject(FabService);
  const messages = record(fab.getFABStatusUpdates());
  top = {};
  fab.setVisilibility('visible');
  await vi.advanceTimersByTimeAsync(300);
  top = undefined;
  fab.setVisilibility('visible');
  fab.setVisilibility('hidden');
  await vi.advanceTimersByTimeAsync(300);
  expect(messages).toEqual([undefined, 'hidden', 'visible']);
});

it('keeps the heading of each tab', () => {
  const content = TestBed.inject(ContentService);
  const headings = record(content.currentMobileHeading);
  content.setHeading('Trending', 'home');
  content.setHeading('Drills');
  content.setHeadingFromLast('search');
  content.setHeadingFromLast('home');
  expect(headings).toEqual(['', 'Trending', 'Drills', 'Trending']);
});

it('hides the footer by the direction of the scroll', () => {
  const footer = TestBed.inject(FooterNavService);
  const showing = record(footer.getNavFooter());
  for (const deltaY of [5, 3, 0, -2, -4, 1]) footer.onScroll({ detail: { deltaY } });
  expect(showing).toEqual([undefined, false, true, false]);
});
