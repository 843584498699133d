import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { BackdropComponent } from '../../logged-out/backdrop/backdrop.component';
import { dissolve } from '../../logged-out/fade';
import { PanelComponent } from '../../logged-out/panel/panel.component';
import { ReturnUrlService } from '../../return-url.service';
import { SocialButtonsComponent } from '../../social/social-buttons.component';
import type { SocialNetwork } from '../../social/social-identity';
import { SocialSignInService } from '../../social/social-sign-in.service';

const NETWORKS: Record<SocialSignInService['platformType'], SocialNetwork[]> = {
  web: ['facebook', 'google'],
  iOsApp: ['facebook', 'apple', 'google'],
  droidApp: ['google'],
};

@Component({
  selector: 'app-register-options',
  imports: [
    BackdropComponent,
    IonContent,
    IonRouterLinkWithHref,
    PanelComponent,
    RouterLink,
    SocialButtonsComponent,
    TranslatePipe,
  ],
  template: `
    <app-backdrop [still]="true" />
    <img src="assets/gfx/logoWhiteOrange.svg" alt="Kestrova" />
    <ion-content>
      <div>
        <app-entry-panel>
          <h1>{{ 'register.create' | translate }}</h1>
          <a class="wide-button main" routerLink="/register" [routerAnimation]="dissolve">
            {{ 'register.email' | translate }}
          </a>
          <app-social-buttons [networks]="networks" (chosen)="doReg($event)" />
          <p class="links">
            {{ 'register.alreadyAccount' | translate }}
            <a routerLink="/logged-out/login" [routerAnimation]="dissolve">{{
              'register.login' | translate
            }}</a>
          </p>
        </app-entry-panel>
      </div>
    </ion-content>
  `,
  styleUrls: ['../../logged-out/entry-page.scss', './register-options.component.scss'],
})
export class RegisterOptionsComponent {
  private readonly returnUrl = inject(ReturnUrlService);
  private readonly social = inject(SocialSignInService);
  protected readonly dissolve = dissolve;
  private readonly isAndroid = inject(Platform).is('android');
  protected readonly networks = NETWORKS[this.social.platformType].filter(
    (network) => network !== 'facebook' || !this.isAndroid,
  );

  /** Signs in with a social network, which also registers new users. */
  doReg(kind: SocialNetwork): void {
    void this.social.signIn(kind, true, this.returnUrl.address ?? '/');
  }
}
