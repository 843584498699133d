/*
 * Treats the links and buttons inside its element as rows, in document order, and moves the focus
 * one step per arrow key.
 */
import { Directive, ElementRef, inject } from '@angular/core';

/** Moves the focus between the rows of a long list by arrow keys. */
@Directive({
  selector: '[appRowKeys]',
  host: { '(keydown.arrowdown)': 'move($event, 1)', '(keydown.arrowup)': 'move($event, -1)' },
})
export class RowKeysDirective {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  protected move(event: Event, step: 1 | -1): void {
    const rows = [
      ...this.host.querySelectorAll<HTMLElement>('a, button:not(app-community-profile *)'),
    ];
    const next = rows[rows.indexOf(event.target as HTMLElement) + step];
    // A target outside the rows has index -1, so a step down would wrongly pick the first row. At
    // either end the key keeps its default effect.
    if (!rows.includes(event.target as HTMLElement) || !next) return;
    event.preventDefault();
    next.focus();
  }
}
