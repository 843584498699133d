/*
 * Wraps the modal navigation so that it starts with the page and parameters that the opener passes
 * in, which for UserModalComponent are the account details.
 */
import { Component, input, type Type } from '@angular/core';
import type { UserAccount } from '../../../account/user-details';
import { BaseModalNavComponent } from '../../../ui/modal/base-modal-nav.component';
import { SETTINGS_STACK } from '../settings-stack';

/** The dialog for the settings pages on phones. */
@Component({
  selector: 'app-edit-modal-nav',
  imports: [BaseModalNavComponent],
  template: `<app-base-modal-nav [root]="rootPage()" [rootParams]="rootParams()" [rootId]="id" />`,
  styleUrl: '../details-window.scss',
})
export class EditModalNavComponent {
  readonly user = input<UserAccount>();
  readonly rootPage = input.required<Type<unknown>>();
  readonly rootParams = input<Record<string, unknown>>();
  /**
   * The template can only read members of the class, so the imported constant needs this field.
   */
  protected readonly id = SETTINGS_STACK;
}
