import { Component, input, type Type } from '@angular/core';
import { BaseModalNavComponent } from '../../ui/modal/base-modal-nav.component';

/** Element id by which the pages find their `ion-nav`. */
export const OPTIONS_NAV = 'folderOptionsNav';

/** The dialog for moving an item, with a stack of pages for the folders. */
@Component({
  selector: 'app-options-nav',
  imports: [BaseModalNavComponent],
  template: `
    <app-base-modal-nav [root]="rootPage()" [rootParams]="rootParams()" [rootId]="rootId" />
  `,
  styleUrl: '../folder-window.scss',
})
export class OptionsNavComponent {
  readonly rootPage = input.required<Type<unknown>>();
  readonly rootParams = input<Record<string, unknown>>();
  protected readonly rootId = OPTIONS_NAV;
}
