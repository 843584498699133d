/*
 * Checks when the zoom area redraws its page: after a reported size change, and after a new
 * initial scale. Browser globals are stubbed, so the first test decides itself when sizes are
 * reported and when the next frame comes.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { ZoomAreaComponent } from './zoom-area.component';

afterEach(() => vi.unstubAllGlobals());

it('reserves the space of a page that grows in the next frame, not while sizes are reported', () => {
  // Filled by the stubs below with the component's own callbacks, which the test then runs by
  // hand.
  const callbacks = { resized: () => {}, frame: () => {} };
  class FakeObserver {
    constructor(resized: () => void) {
      callbacks.resized = resized;
    }
    observe(): void {}
    disconnect(): void {}
  }
  vi.stubGlobal('ResizeObserver', FakeObserver);
  vi.stubGlobal('requestAnimationFrame', (frame: () => void) => (callbacks.frame = frame));
  const fixture = TestBed.createComponent(ZoomAreaComponent);
  fixture.componentRef.setInput('initialScale', 0.5);
  TestBed.tick();
  const page: HTMLElement = fixture.nativeElement.querySelector('.sheet');
  const space = page.parentElement!.style;

  // An own property hides the inherited `offsetHeight`, so the page seems to have grown to 900 px.
  Object.defineProperty(page, 'offsetHeight', { value: 900 });
  callbacks.resized();
  // The report has only asked for a frame; drawing in it gives 900 * 0.5 = 450.
  expect(space.height).toBe('0px');
  callbacks.frame();
  expect(space.height).toBe('450px');
});

it('fits the page again when the window has another width, until the user zooms', () => {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe = vi.fn();
      disconnect = vi.fn();
    },
  );
  const fixture = TestBed.createComponent(ZoomAreaComponent);
  const area = fixture.componentInstance;
  // `zoomTo` ends with `scrollBy`, which is replaced so that the step needs no real scrolling.
  fixture.nativeElement.querySelector('.scroller').scrollBy = vi.fn();
  const scaleFor = (initialScale: number) => {
    fixture.componentRef.setInput('initialScale', initialScale);
    TestBed.tick();
    return area.scale();
  };
  expect([scaleFor(1.4), scaleFor(0.9)]).toEqual([1.4, 0.9]);
  area.step(1);
  // The step went from 0.9 to 1.1 and counts as the user's zoom, so the new initial scale of 1.4
  // is ignored.
  expect(scaleFor(1.4)).toBe(1.1);
});
