import { afterNextRender, Directive, ElementRef, inject, output } from '@angular/core';

/** Emits the height of its element once, after the first rendering. */
@Directive()
export class RenderedHeightDirective {
  readonly renderedHeight = output<number>();

  constructor() {
    const element: HTMLElement = inject(ElementRef).nativeElement;
    afterNextRender({ read: () => this.renderedHeight.emit(element.offsetHeight) });
  }
}
