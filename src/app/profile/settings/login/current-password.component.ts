/*
 * Draws a password input together with the state of its validation: a spinner while a check is
 * pending and a tick once the field is valid. It runs no check itself; the parent passes in a form
 * field that already carries the validators, and the template reads that field's state.
 */
import { Component, inject, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { UserAccountService } from '../../../account/user-account.service';
import { TextFieldComponent } from '../../../ui/fields/text-field.component';
import { IconComponent } from '../../../ui/icon/icon.component';

/** The field for the current password, with the result of the server's check. */
@Component({
  selector: 'app-current-password',
  imports: [FormField, IconComponent, IonSpinner, TextFieldComponent],
  template: `
    <!-- Tells password managers to which account the password belongs. -->
    <input type="text" autocomplete="username" hidden readonly [value]="userName" />
    <app-text-field
      type="password"
      autocomplete="current-password"
      [label]="label()"
      [formField]="field()"
    >
      @if (field()().pending()) {
        <ion-spinner class="state" aria-label="Checking the password" />
      } @else if (field()().valid()) {
        <app-icon class="state" name="fas-check" label="The password is right" />
      }
    </app-text-field>
  `,
  styles: `
    .state {
      margin-right: var(--space-1);
    }

    app-icon {
      color: var(--good-text);
    }
  `,
})
export class CurrentPasswordComponent {
  /**
   * Read once at creation. Without a user it is an empty string, so the hidden input still gets a
   * string.
   */
  protected readonly userName = inject(UserAccountService).currentUser().user?.userName ?? '';
  readonly label = input.required<string>();
  /**
   * The input holds a field, and calling that field gives its state, which is why the template
   * writes field()() for pending and valid.
   */
  readonly field = input.required<FieldTree<string>>();
}
