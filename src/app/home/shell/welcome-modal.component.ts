/*
 * Shows a static welcome panel with a list of news on the left and a picture on the right. It
 * loads nothing and keeps no state: the cross and the large button both run the same close
 * function, and neither passes a value to the opener. The dialog's size, corners and background
 * come from a rule on the surrounding ion-modal, which applies when the modal is opened with the
 * class welcomeModal.
 */
import { Component } from '@angular/core';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';

/** Tells schools what is new since their last visit. */
@Component({
  selector: 'app-welcome-modal',
  imports: [IconComponent],
  template: `
    <div class="words">
      <button type="button" class="bare-button close" aria-label="Close" (click)="close()">
        <app-icon name="far-times" />
      </button>
      <img class="logo" src="assets/gfx/kestrovaLogo.svg" alt="Kestrova" />
      <h1>WELCOME TO YOUR<br /><b>NEW KESTROVA</b></h1>
      <h2>What is new?</h2>
      <ul>
        <li>
          Your personal newsfeed of top drills, sessions and interactions from the Kestrova world
        </li>
        <li>A new home for your folders and recents behind your profile picture</li>
        <li>An updated session builder &amp; plenty more...</li>
      </ul>
      <p>PLUS! we still have all your favourite coaching content and tools</p>
      <button type="button" class="wide-button main" (click)="close()">START EXPLORING</button>
    </div>
    <img class="picture" src="assets/gfx/welcome-modal.png" alt="" />
  `,
  styles: `
    :host {
      display: grid;
      height: 100%;
      grid-template-columns: 7fr 5fr;
      grid-template-rows: minmax(0, 1fr);
    }

    .words {
      position: relative;
      display: flex;
      flex-direction: column;
      justify-content: center;
      padding: var(--space-6) var(--space-8);
      gap: var(--space-3);
      overflow: auto;
    }

    .close {
      position: absolute;
      top: var(--space-1);
      left: var(--space-1);
    }

    .logo {
      width: 160px;
    }

    h1 {
      font-weight: 400;
      line-height: 1.2;
    }

    h2 {
      font-size: var(--text-m);
    }

    ul {
      display: flex;
      flex-direction: column;
      margin: 0;
      padding-left: var(--space-4);
      gap: var(--space-1);
    }

    .picture {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }

    ::ng-deep ion-modal.welcomeModal {
      --width: min(760px, 94%);
      --height: min(520px, 94%);
      --border-radius: var(--corner);
      --background: var(--card);
    }
  `,
})
export class WelcomeModalComponent {
  /**
   * Found through injection, so the component needs no input or reference to the modal that holds
   * it. The template calls it without an argument, which means an opener can't tell from the
   * result which of the two buttons was used.
   */
  protected readonly close = injectClose();
}
