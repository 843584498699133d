/*
 * Draws a submit button for the form around it, with a paper plane that gives way to a spinner
 * while busy.
 */
import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IconComponent } from '../icon/icon.component';

/** Button that sends the text of the box around it. */
@Component({
  selector: 'app-send-button',
  imports: [IconComponent, IonSpinner],
  template: `
    <button type="submit" class="bare-button" [attr.aria-label]="label()" [disabled]="disabled()">
      @if (busy()) {
        <ion-spinner [attr.aria-label]="busyLabel()" />
      } @else {
        <app-icon name="fal-paper-plane" />
      }
    </button>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class SendButtonComponent {
  readonly label = input.required<string>();
  readonly disabled = input(false);
  /**
   * Only swaps the icon for the spinner; the button stays clickable unless disabled is set as
   * well.
   */
  readonly busy = input(false);
  readonly busyLabel = input('Saving');
}
