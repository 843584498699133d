import { Component } from '@angular/core';

/** The bottom bar of a dialog with its buttons, always in view. */
@Component({
  selector: 'app-dialog-foot',
  template: `<ng-content />`,
  styles: `
    :host {
      display: flex;
      flex: none;
      align-items: center;
      justify-content: center;
      padding: var(--space-3) var(--space-4) calc(var(--space-3) + env(safe-area-inset-bottom));
      border-top: 1px solid var(--line);
      background: var(--card);
      gap: var(--space-2);
    }

    /* On a phone held sideways, the keyboard leaves no room for both the field and this bar. */
    @media (height < 300px) {
      :host-context(.keyboardOpen) {
        display: none;
      }
    }
  `,
})
export class DialogFootComponent {}
