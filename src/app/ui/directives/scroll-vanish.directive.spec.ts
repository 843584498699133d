/*
 * Checks how a header shrinks and returns as its content area sends scroll events. A plain div
 * plays the area, and its getScrollElement hands out a second div whose padding the tests read.
 * Before each test a page is bound to fresh divs, and the scroll helper dispatches one event and
 * returns the header's height after the next frame.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { KeyboardService } from '../../core/keyboard.service';
import { type ScrollArea, ScrollVanishDirective } from './scroll-vanish.directive';

@Component({
  imports: [ScrollVanishDirective],
  template: `<header [appScrollVanish]="area()" staticHeight="56"><button>Back</button></header>`,
})
class PageComponent {
  readonly area = signal<ScrollArea | undefined>(undefined);
}

const keyboard = new BehaviorSubject('');
let scrolling: HTMLElement;
let area: ScrollArea;
let header: HTMLElement;

beforeEach(async () => {
  // A BehaviorSubject replays its last state to new subscribers, so one test's keyboard state
  // would otherwise reach the next test's directive.
  keyboard.next('');
  TestBed.configureTestingModule({
    providers: [{ provide: KeyboardService, useValue: { keyboardState: keyboard } }],
  });
  scrolling = document.createElement('div');
  area = Object.assign(document.createElement('div'), {
    getScrollElement: async () => scrolling,
  });
  const page = TestBed.createComponent(PageComponent);
  // Even if the same area is set twice, each scroll counts once.
  for (const bound of [area, undefined, area]) {
    // Undefined in between makes the effect clean up and listen anew. With a leftover listener, a
    // scroll by 20 would leave 16px, not 36px.
    page.componentInstance.area.set(bound);
    await page.whenStable();
  }
  header = page.nativeElement.querySelector('header');
});

async function scroll(deltaY: number, currentY = 100, velocityY = 0.1): Promise<string> {
  area.dispatchEvent(new CustomEvent('ionScroll', { detail: { deltaY, currentY, velocityY } }));
  // The directive requested its frame during the dispatch, so its write runs before this callback.
  await new Promise((resolve) => requestAnimationFrame(resolve));
  return header.style.height;
}

it('gives the header its height before it is first drawn', () => {
  const page = TestBed.createComponent(PageComponent);
  page.detectChanges();
  expect(page.nativeElement.querySelector('header').style.height).toBe('56px');
});

it('shrinks as the user scrolls down, and comes back at the top or on a fling', async () => {
  expect(await scroll(20)).toBe('36px');
  expect(scrolling.style.getPropertyValue('--kv-padding-top')).toBe('20px');
  expect(await scroll(-10)).toBe('46px');
  // The sum is now 20 - 10 + 90 = 100, more than the full 56, so the height stops at 0.
  expect(await scroll(90)).toBe('0px');
  // At 0.1 this is slower than a fling (0.12), so the hidden header stays hidden.
  expect(await scroll(-60)).toBe('0px');
  expect(await scroll(-1, 50, -0.2)).toBe('56px');
  await scroll(90);
  expect(await scroll(0, 0)).toBe('56px');
});

it('is shown while a control in it has the focus', async () => {
  expect(await scroll(90)).toBe('0px');
  const button = header.querySelector('button')!;
  // Whether the test's page has the focus depends on the tests before.
  vi.spyOn(header, 'querySelector').mockReturnValue(button);
  button.dispatchEvent(new FocusEvent('focusin', { bubbles: true }));
  await new Promise((resolve) => requestAnimationFrame(resolve));
  expect(header.style.height).toBe('56px');
});

it('adds up what several headers give up, so that the text below moves only as far as the user scrolls', async () => {
  const other = TestBed.createComponent(PageComponent);
  other.componentInstance.area.set(area);
  await other.whenStable();
  await scroll(20);
  expect(scrolling.style.getPropertyValue('--kv-padding-top')).toBe('40px');
  other.destroy();
  // The destroyed header's callback was queued first, so a single microtask is enough for its
  // share to drop to 0.
  await Promise.resolve();
  expect(scrolling.style.getPropertyValue('--kv-padding-top')).toBe('20px');
});

it("keeps the header's height while the phone's keyboard is open", async () => {
  keyboard.next('keyboardDidShow');
  expect(await scroll(20)).toBe('56px');
  keyboard.next('keyboardDidHide');
  // The 20 scrolled while the keyboard was open was not counted: 56 - 20 = 36.
  expect(await scroll(20)).toBe('36px');
});
