import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import { Platform } from '@ionic/angular/platform';
import { UserAccountService } from '../../account/user-account.service';
import { isNativeApp } from '../../core/device/platform';
import type { SessionEntityBean } from '../../plan/session-plan';

/** From this width of the window on, plans are shown as pages; px. */
const PAGES = 1024;

/** What is known of the plan to show. */
export interface PhoneViewerInputs {
  sessionEntityId?: number;
  session?: SessionEntityBean;
  sessionEntityBean?: SessionEntityBean;
}

/** Shows plans in the form that fits a phone. */
@Service()
export class PhoneViewerService {
  private readonly account = inject(UserAccountService);
  private readonly overlays = inject(OverlayService);
  private readonly platform = inject(Platform);

  /** Whether a page would be too wide to be read here. */
  isNeeded(): boolean {
    return !this.platform.is('desktop') && innerWidth < PAGES;
  }

  /** Resolves when it is closed: with the plan's new picture, if it got one. */
  async open(inputs: PhoneViewerInputs): Promise<{ directory: string } | undefined> {
    const { SessionMobComponent } = await import('./session-mob.component');
    const { data } = await this.overlays.open<{ directory: string }>({
      component: SessionMobComponent,
      componentProps: { ...inputs, currentUser: this.account.currentUser() },
      cssClass: 'phonePlan',
      htmlAttributes: { 'aria-label': 'Session plan' },
      ...(isNativeApp() && {
        presentingElement: document.getElementById('main-content') ?? undefined,
      }),
    });
    return data;
  }
}
