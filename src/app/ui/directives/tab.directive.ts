import { Directive, ElementRef, inject, input } from '@angular/core';

/** For each key, the index of the tab it leads to from the tab at `index`; -1 is the last one. */
const STEPS: Record<string, (index: number) => number> = {
  ArrowLeft: (index) => index - 1,
  ArrowRight: (index) => index + 1,
  Home: () => 0,
  End: () => -1,
};

/**
 * A button in a row with the role "tablist"; true for the chosen one. The Tab key reaches only that
 * one, and the arrow keys choose the others.
 */
@Directive({
  selector: 'button[appTab]',
  host: {
    type: 'button',
    role: 'tab',
    '[attr.aria-selected]': 'isChosen()',
    '[tabIndex]': 'isChosen() ? 0 : -1',
    '(keydown)': 'move($event)',
  },
})
export class TabDirective {
  readonly isChosen = input.required<boolean>({ alias: 'appTab' });
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  protected move(event: KeyboardEvent): void {
    const { key, altKey, ctrlKey, metaKey } = event;
    const step = STEPS[key];
    // Together with Alt, Ctrl or Cmd, these keys belong to the browser.
    if (!step || altKey || ctrlKey || metaKey) return;
    event.preventDefault();
    const row = this.host.closest('[role="tablist"]');
    const tabs = [...(row?.querySelectorAll<HTMLElement>('[role="tab"]') ?? [])];
    const next = tabs.at(step(tabs.indexOf(this.host)) % tabs.length);
    next?.focus();
    next?.click();
  }
}
