import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FabService } from '../ui/fab.service';
import { ContentService } from './content.service';
import { FooterNavService } from './footer-nav.service';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function record<T>(stream: Observable<T>): T[] {
  const values: T[] = [];
  stream.subscribe((value) => values.push(value));
  return values;
}

it('hides the floating menu until the last dialog has closed, and while the right-hand panel covers the page', async () => {
  const fab = TestBed.inject(FabService);
  const open = (className = '') => {
    const dialog = document.createElement('ion-modal');
    dialog.className = `${className} overlay-hidden`;
    document.body.append(dialog);
    dialog.dispatchEvent(new Event('ionModalWillPresent', { bubbles: true }));
    dialog.classList.remove('overlay-hidden');
    return dialog;
  };
  const close = (dialog: Element) => {
    dialog.dispatchEvent(new Event('ionModalDidDismiss', { bubbles: true }));
    dialog.remove();
  };
  // A small message leaves the page usable.
  const message = open('glimpse');
  expect(fab.isCovered()).toBe(false);
  const dialogs = [open(), open()];
  expect(fab.isCovered()).toBe(true);
  close(dialogs[1]);
  await vi.advanceTimersByTimeAsync(300);
  expect(fab.isCovered()).toBe(true);
  close(dialogs[0]);
  expect(fab.isCovered()).toBe(true);
  await vi.advanceTimersByTimeAsync(300);
  expect(fab.isCovered()).toBe(false);
  close(message);
  fab.isPanelOver.set(true);
  fab.showFab();
  expect(fab.isCovered()).toBe(true);
});

it('keeps the floating menu away from an editor when a panel over it closes', () => {
  const fab = TestBed.inject(FabService);
  const editor = {};
  fab.setVisilibility('hidden', editor);
  fab.setMenuOpen(false);
  fab.setVisilibility('visible');
  expect(fab.isCovered()).toBe(true);
  fab.setVisilibility('visible', editor);
  expect(fab.isCovered()).toBe(false);
});

it('remembers the heading of each tab', () => {
  const content = TestBed.inject(ContentService);
  const headings = record(content.currentMobileHeading);
  content.setHeading('Trending', 'home');
  content.setHeading('Drills');
  content.setHeadingFromLast('search');
  content.setHeadingFromLast('home');
  expect(headings).toEqual(['', 'Trending', 'Drills', 'Trending']);
});

it('hides the footer when the user scrolls down, and shows it when they scroll up', () => {
  const footer = TestBed.inject(FooterNavService);
  const showing = record(footer.getNavFooter());
  for (const deltaY of [5, 3, 0, -2, -4, 1]) footer.onScroll({ detail: { deltaY } });
  expect(showing).toEqual([undefined, false, true, false]);
});
