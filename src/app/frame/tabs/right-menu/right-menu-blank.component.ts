import { Component } from '@angular/core';

/** The empty first page of the right-hand panel, below all others. */
@Component({
  selector: 'right-menu-blank',
  host: { class: 'ion-page' },
  template: '',
  styles: `
    :host {
      background: var(--panel);
    }
  `,
})
export class RightMenuBlankComponent {}
