import { Component, input, type Type } from '@angular/core';
import { IonNav } from '@ionic/angular/ion-nav';

/** A navigation stack inside a dialog or menu. Other code finds it by its element id. */
@Component({
  selector: 'app-base-modal-nav',
  imports: [IonNav],
  template: `<ion-nav [id]="rootId() ?? ''" [root]="root()" [rootParams]="rootParams()" />`,
})
export class BaseModalNavComponent {
  readonly root = input.required<Type<unknown>>();
  /** Inputs of the first page. */
  readonly rootParams = input<Record<string, unknown>>();
  readonly rootId = input<string>();
}
