import { Component, input } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';

/** Text of a button, or a spinner while its action is running. */
@Component({
  selector: 'app-busy-text',
  imports: [IonSpinner],
  template: `
    @if (busy()) {
      <ion-spinner [attr.aria-label]="doing()" />
    } @else {
      <ng-content />
    }
  `,
  styles: ':host { display: contents; }',
})
export class BusyTextComponent {
  readonly busy = input.required<boolean>();
  readonly doing = input('Saving');
}
