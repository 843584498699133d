import { CdkVirtualScrollViewport } from '@angular/cdk/scrolling';
import { DestroyRef, Directive, inject, type OnInit } from '@angular/core';

/**
 * Has a long list fill its room whenever that changes: in a dialog that is still opening, or beside a
 * column that closes. By itself it follows the window alone.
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
