import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { map } from 'rxjs';
import { injectNavigations } from '../../ui/route-params';
import { BackdropComponent } from './backdrop/backdrop.component';
import { fade } from './fade';
import { LoginStateService } from './login-state.service';

/** The frame of the signed-out pages: pictures, the logo, and one page over them. */
@Component({
  selector: 'app-logged-out',
  imports: [BackdropComponent, IonRouterOutlet],
  template: `
    <app-backdrop />
    <div class="logo" [class.raised]="loginOpen() || formOpen()">
      <img src="assets/gfx/logoWhiteOrange.svg" alt="Kestrova" />
    </div>
    <ion-router-outlet [animation]="fade" />
  `,
  styleUrl: './logged-out.component.scss',
})
export class LoggedOutComponent {
  protected readonly loginOpen = toSignal(inject(LoginStateService).getLoginState(), {
    requireSync: true,
  });
  /** The logo also makes room for the password pages. */
  protected readonly formOpen = toSignal(
    injectNavigations().pipe(map((address) => /\/(forgot|reset)/.test(address))),
  );
  protected readonly fade = fade;
}
