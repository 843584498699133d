import { Component } from '@angular/core';

/** Lies under the pages of the right-hand menu. */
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
