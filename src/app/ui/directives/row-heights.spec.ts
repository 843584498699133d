/*
 * Changes the row heights between the moment a scroll picks the rows to draw and the moment they
 * are drawn, then checks that the drawn block sits where the new heights put its first row.
 */
import { CdkVirtualForOf, CdkVirtualScrollViewport } from '@angular/cdk/scrolling';
import { Component, signal, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { RowHeightsDirective } from './row-heights.directive';

@Component({
  imports: [CdkVirtualForOf, CdkVirtualScrollViewport, RowHeightsDirective],
  template: `
    <cdk-virtual-scroll-viewport [appRowHeights]="heights()">
      <p *cdkVirtualFor="let row of rows">{{ row }}</p>
    </cdk-virtual-scroll-viewport>
  `,
})
class ListComponent {
  readonly rows = Array.from({ length: 300 }, (_, index) => index);
  readonly heights = signal(this.rows.map(() => 100));
  readonly list = viewChild.required(CdkVirtualScrollViewport);
}

it('puts rows in the right place when their heights change during a scroll', async () => {
  const fixture = TestBed.createComponent(ListComponent);
  await fixture.whenStable();
  const { list, rows, heights } = fixture.componentInstance;
  const { nativeElement: scroller } = list().getElementRef();
  scroller.scrollTop = 9000;
  // Makes the strategy choose its range now, with rows of 100 px: position 9000 less 600 ahead
  // starts at row 84.
  list().checkViewportSize();
  // The list is about to redraw.
  await Promise.resolve();
  heights.set(rows.map(() => 50));
  await fixture.whenStable();
  const [first] = scroller.querySelectorAll('p');
  const drawn = scroller.querySelector<HTMLElement>('.cdk-virtual-scroll-content-wrapper');
  // Each row shows its own index, so its top must be index times 50. At position 9000 that means
  // row 168 at 8400 px.
  expect(drawn?.style.transform).toBe(`translateY(${Number(first.textContent) * 50}px)`);
});
