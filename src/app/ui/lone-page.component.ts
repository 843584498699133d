import { Component } from '@angular/core';

/**
 * A page outside the frame, often the first that a user sees: the logo, which links to the start
 * page, and the content below it.
 */
@Component({
  selector: 'app-lone-page',
  template: `
    <header>
      <a href="./"><img src="./assets/gfx/logo.png" alt="Kestrova, go to the start page" /></a>
    </header>
    <main><ng-content /></main>
  `,
  styles: `
    :host {
      display: flex;
      width: 100%;
      height: 100%;
      flex-direction: column;
      overflow: auto;
      background: var(--page);
    }

    header {
      display: flex;
      flex: none;
      justify-content: center;
      padding: var(--ion-safe-area-top, 0) var(--space-4) 0;
      background: var(--bar);
    }

    a {
      display: flex;
      min-height: 64px;
      align-items: center;
    }

    img {
      height: 26px;
    }

    main {
      display: grid;
      flex: 1;
      place-content: center;
      place-items: center;
    }
  `,
})
export class LonePageComponent {}
