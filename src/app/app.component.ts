import { Component, inject } from '@angular/core';
import { IonApp, IonRouterOutlet } from '@ionic/angular';
import { filter, firstValueFrom } from 'rxjs';
import { UserAccountService } from './account/user-account.service';

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet],
  template: `<ion-app><ion-router-outlet /></ion-app>`,
})
export class AppComponent {
  private readonly account = inject(UserAccountService);

  constructor() {
    void this.login();
  }

  /** The start-up login: a remembered user is signed in again before any page asks. */
  private async login(): Promise<boolean> {
    await firstValueFrom(this.account.loggingIn.pipe(filter((state) => state === 'notTried')));
    if (this.account.currentUser().user?.userAccountId) return true;
    const record = await this.account.autoLogin();
    return record ? this.account.login(record) : false;
  }
}
