import { inject, Service } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { BehaviorSubject, type Observable } from 'rxjs';

/** Sends a message to the profile page: "profile", "settings" or "closeProfile". */
@Service()
export class ProfileViewService {
  private readonly menus = inject(MenuController);
  private readonly messages = new BehaviorSubject<string | undefined>(undefined);

  getProfileViewMessages(): Observable<string | undefined> {
    return this.messages.asObservable();
  }

  updateProfileView(message: string): void {
    if (message === 'closeProfile') {
      void this.menus.enable(true, 'm1').then(() => this.menus.close('m1'));
    }
    this.messages.next(message);
  }
}
