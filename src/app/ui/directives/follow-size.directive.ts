import { CdkVirtualScrollViewport } from '@angular/cdk/scrolling';
import { DestroyRef, Directive, inject, type OnInit } from '@angular/core';

/**
 * Makes a long list fill its space whenever that changes, such as in a dialog that is still
 * opening. By default, a list only follows the window's size.
 */
@Directive({ selector: 'cdk-virtual-scroll-viewport[appFollowSize]' })
export class FollowSizeDirective implements OnInit {
  private readonly list = inject(CdkVirtualScrollViewport);
  private readonly sizes = new ResizeObserver(() => this.list.checkViewportSize());

  constructor() {
    inject(DestroyRef).onDestroy(() => this.sizes.disconnect());
  }

  ngOnInit(): void {
    this.sizes.observe(this.list.scrollable.getElementRef().nativeElement);
  }
}
