/*
 * Shows the app's logo, adds a partner's logo if the folder has one, and then moves itself out of
 * view. The constructor starts a timer that sets `flyOut`; this adds the `fly` class, and the
 * styles do the rest.
 */
import { Component, computed, input, signal } from '@angular/core';

/** Logos of the pre-season programme's partners, by folder id. */
const PARTNERS: Record<number, string> = {
  13217161: 'rugby-partner.png',
  13219815: 'football-partner.png',
};

/** Covers a plan of the pre-season programme with the logos of the app and its partner for a moment. */
@Component({
  selector: 'planner-preseason-splash',
  host: { '[class.fly]': 'flyOut()', 'aria-hidden': 'true' },
  template: `
    <div>
      <img alt="" src="./assets/gfx/preseason/kestrovaLogoWhite.svg" />
      @if (partner(); as file) {
        <img alt="" [src]="'./assets/gfx/preseason/' + file" />
      }
    </div>
    <p>Pre-season skills <br />&amp; conditioning</p>
  `,
  styles: `
    :host {
      position: absolute;
      z-index: 5;
      inset: 0;
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--space-6);
      background: var(--bar);
      color: var(--ink-inverse);
      font-size: var(--text-l);
      text-align: center;
      transition:
        transform 1.5s var(--ease),
        opacity 1.5s,
        visibility 1.5s;
    }

    :host(.fly) {
      opacity: 0;
      transform: translateY(-100%);
      visibility: hidden;
    }

    div {
      display: flex;
      align-items: center;
      gap: var(--space-6);
    }

    img {
      height: 64px;
      max-width: 40vw;
    }

    br {
      display: none;
    }

    /* In the phone view. */
    :host-context(app-session-mob) {
      font-size: 30px;

      div {
        flex-direction: column;
      }

      img {
        width: 230px;
        height: auto;
        max-width: 80vw;
      }

      img:first-child {
        width: 280px;
      }

      br {
        display: inline;
      }
    }
  `,
})
export class PreseasonSplashComponent {
  readonly folder = input(0);
  /**
   * Undefined for a folder without an entry, including the default 0, so the template leaves out
   * the second image.
   */
  protected readonly partner = computed(() => PARTNERS[this.folder()]);
  protected readonly flyOut = signal(false);

  constructor() {
    // The cover stays for 2.5 s and then slides up and fades for 1.5 s, so it is gone after about
    // 4 s. It ends with hidden visibility and no longer takes clicks, but the element itself stays
    // in the page.
    setTimeout(() => this.flyOut.set(true), 2500);
  }
}
