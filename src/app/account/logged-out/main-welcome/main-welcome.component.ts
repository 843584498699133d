/*
 * Shows the first signed-out page, keeps the menu disabled while the page exists, and lets the
 * template know whether a sign-in is running. Signed-in users are handed to LastRouteService.
 */
import { Component, inject, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { UserAccountService } from '../../user-account.service';
import { dissolve } from '../fade';
import { LastRouteService } from '../last-route.service';

@Component({
  selector: 'app-main-welcome',
  imports: [IonContent, IonRouterLinkWithHref, IonSpinner, RouterLink, TranslatePipe],
  templateUrl: './main-welcome.component.html',
  styleUrl: './main-welcome.component.scss',
})
export class MainWelcomeComponent implements OnDestroy {
  private readonly menus = inject(MenuController);
  protected readonly dissolve = dissolve;
  protected readonly loggingIn = toSignal(inject(UserAccountService).loggingIn);

  constructor() {
    void this.menus.enable(false, 'm1');
    // Matches only the two mount points, with or without a query: "/welcome?x=1" fits,
    // "/welcome/login" doesn't. This page may stay alive under the login page, which then does the
    // redirect itself.
    inject(LastRouteService).redirectSignedIn(/^\/(welcome|logged-out)(?![^?#;])/);
  }

  ngOnDestroy(): void {
    void this.menus.enable(true, 'm1');
  }
}
