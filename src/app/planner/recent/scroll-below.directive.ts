import { Directive, ElementRef, inject } from '@angular/core';

/** A floating element with this directive doesn't block scrolling: swipes move the page below it. */
@Directive({
  host: {
    '[style.touch-action]': "'none'",
    '(touchstart)': 'begin($event.touches[0])',
    '(touchmove)': 'scroll($event.touches[0])',
  },
})
export class ScrollBelowDirective {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private area: Element | undefined;
  private lastY = 0;

  protected begin({ clientX, clientY }: Touch): void {
    const below = document.elementsFromPoint(clientX, clientY);
    this.area = scrollAreaAround(below.find((one) => !this.host.contains(one)));
    this.lastY = clientY;
  }

  protected scroll({ clientY }: Touch): void {
    this.area?.scrollBy(0, this.lastY - clientY);
    this.lastY = clientY;
  }
}

function scrollAreaAround(element: Element | undefined): Element | undefined {
  let node: Node | null = element ?? null;
  while (node) {
    if (node instanceof Element && node.scrollHeight > node.clientHeight) {
      if (/auto|scroll/.test(getComputedStyle(node).overflowY)) return node;
    }
    // The scrolling part of an Ionic page is in its shadow root.
    node = (node as Element).assignedSlot ?? node.parentNode;
  }
  return undefined;
}
