import { Component, input, type Type } from '@angular/core';
import { IonNav } from '@ionic/angular/ion-nav';

/** A navigation stack of its own inside a modal or menu; others find it by its element id. */
@Component({
  selector: 'app-base-modal-nav',
  imports: [IonNav],
  template: `<ion-nav [id]="rootId() ?? ''" [root]="root()" [rootParams]="rootParams()" />`,
})
export class BaseModalNavComponent {
  readonly root = input.required<Type<unknown>>();
  /** The first page's inputs. */
  readonly rootParams = input<Record<string, unknown>>();
  readonly rootId = input<string>();
}
