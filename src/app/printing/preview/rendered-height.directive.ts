import { afterNextRender, Directive, ElementRef, inject, output } from '@angular/core';

/** Tells how high its element has become, once. */
@Directive()
export class RenderedHeightDirective {
  readonly renderedHeight = output<number>();

  constructor() {
    const element: HTMLElement = inject(ElementRef).nativeElement;
    afterNextRender({ read: () => this.renderedHeight.emit(element.offsetHeight) });
  }
}
