import { Component, input, type Type } from '@angular/core';
import { BaseModalNavComponent } from '../../ui/modal/base-modal-nav.component';

/** By this id the pages inside find their stack. */
export const OPTIONS_NAV = 'folderOptionsNav';

/** The dialog in which the way to another folder is walked, page by page. */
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
