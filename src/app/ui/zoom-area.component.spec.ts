import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { ZoomAreaComponent } from './zoom-area.component';

afterEach(() => vi.unstubAllGlobals());

it('reserves the space of a page that grows in the next frame, not while sizes are reported', () => {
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

  Object.defineProperty(page, 'offsetHeight', { value: 900 });
  callbacks.resized();
  expect(space.height).toBe('0px');
  callbacks.frame();
  expect(space.height).toBe('450px');
});
