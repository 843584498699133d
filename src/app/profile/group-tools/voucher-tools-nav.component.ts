/*
 * Hands a page component and its optional parameters to the shared modal navigation, which
 * receives them as its root; the dialog keeps no state of its own.
 */
import { Component, input, type Type } from '@angular/core';
import { BaseModalNavComponent } from '../../ui/modal/base-modal-nav.component';

/** The dialog with the pages for group admins. */
@Component({
  selector: 'app-voucher-tools-nav',
  imports: [BaseModalNavComponent],
  template: `<app-base-modal-nav [root]="rootPage()" [rootParams]="rootParams()" />`,
  styleUrl: '../../account/student/student-dialog.scss',
})
export class VoucherToolsNavComponent {
  readonly rootPage = input.required<Type<unknown>>();
  readonly rootParams = input<Record<string, unknown>>();
}
