import { Component } from '@angular/core';
import { BaseModalNavComponent } from '../ui/modal/base-modal-nav.component';
import { SettingsComponent } from './settings.component';

/** The user's own profile as a page with its own address. */
@Component({
  selector: 'app-settings-modal-nav',
  host: { class: 'ion-page' },
  imports: [BaseModalNavComponent],
  template: `<app-base-modal-nav [root]="root" [rootParams]="inputs" rootId="settingModal" />`,
})
export class SettingsModalNavComponent {
  protected readonly root = SettingsComponent;
  protected readonly inputs = { fromSettings: true };
}
