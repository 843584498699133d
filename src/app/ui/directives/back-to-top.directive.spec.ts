/*
 * Runs the directive in a small host list through four steps, resetting the scroll position to 900
 * before each, so that 0 means the directive acted and 900 that it did not.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { BackToTopDirective } from './back-to-top.directive';

@Component({
  imports: [BackToTopDirective],
  template: `<ul [appBackToTop]="[term(), order()]"></ul>`,
})
class ListComponent {
  readonly term = signal('');
  readonly order = signal('date');
}

it('scrolls a list back to its top when its search or order changes, and only then', async () => {
  const fixture = TestBed.createComponent(ListComponent);
  const list: HTMLElement = fixture.nativeElement.querySelector('ul');
  const { term, order } = fixture.componentInstance;
  for (const [change, top] of [
    [() => undefined, 900],
    [() => term.set('press'), 0],
    [() => term.set('press'), 900],
    [() => order.set('title'), 0],
  ] as const) {
    await fixture.whenStable();
    list.scrollTop = 900;
    change();
    // Requests a check even when no signal changed, so the steps expecting 900 go through a real
    // render too.
    fixture.changeDetectorRef.markForCheck();
    await fixture.whenStable();
    expect(list.scrollTop).toBe(top);
  }
});
