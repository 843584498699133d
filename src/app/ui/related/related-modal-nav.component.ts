/*
 * Passes a first page, its inputs and an id on to the general dialog navigation.
 */
import { Component, input, type Type } from '@angular/core';
import { BaseModalNavComponent } from '../modal/base-modal-nav.component';

export const RELATED_MODAL = 'relatedModal';

/** Holds the pages of the related-content dialog, stacked on each other. */
@Component({
  selector: 'app-related-modal-nav',
  imports: [BaseModalNavComponent],
  template: `
    <app-base-modal-nav [root]="rootPage()" [rootParams]="rootParams()" [rootId]="rootId()" />
  `,
})
export class RelatedModalNavComponent {
  readonly rootPage = input.required<Type<unknown>>();
  readonly rootParams = input<Record<string, unknown>>();
  /**
   * `RelatedNavModalService` looks for this id to add pages to the open dialog; under another one
   * it would open a second dialog.
   */
  readonly rootId = input(RELATED_MODAL);
}
