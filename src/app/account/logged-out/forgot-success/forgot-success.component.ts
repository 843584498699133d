/*
 * Tells the user that the request for a new password went through, and leads on to the login or to
 * the registration. It keeps no state and calls no service, so it can't tell whether a request was
 * really made.
 */
import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '../../../ui/icon/icon.component';
import { dissolve } from '../fade';
import { PanelComponent } from '../panel/panel.component';

@Component({
  selector: 'app-forgot-success',
  imports: [
    IconComponent,
    IonContent,
    IonRouterLinkWithHref,
    PanelComponent,
    RouterLink,
    TranslatePipe,
  ],
  template: `
    <ion-content>
      <div>
        <app-entry-panel>
          <app-icon class="emblem" name="fad-envelope-open-text" />
          <h1>{{ 'forgot.passwordReset' | translate }}</h1>
          <p class="lead">{{ 'forgot.success' | translate }}</p>
          <a class="wide-button main" routerLink="/logged-out/login">
            {{ 'register.login' | translate }}
          </a>
          <p class="links">
            {{ 'forgot.noAccount' | translate }}
            <a routerLink="/register-options" [routerAnimation]="dissolve">{{
              'forgot.signUp' | translate
            }}</a>
          </p>
        </app-entry-panel>
      </div>
    </ion-content>
  `,
  styleUrl: '../entry-page.scss',
})
export class ForgotSuccessComponent {
  /**
   * A template reaches only members of its class, so the imported animation needs this field.
   * Going forward, it fades the new page in over this one.
   */
  protected readonly dissolve = dissolve;
}
