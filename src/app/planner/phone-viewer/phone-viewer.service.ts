import { inject, Service } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { UserAccountService } from '../../account/user-account.service';
import { isNativeApp } from '../../core/device/platform';
import type { SessionEntityBean } from '../../plan/session-plan';
import { OverlayService } from '../../ui/modal/overlay.service';

/** Windows of at least this width show plans as pages (px). */
const PAGE_VIEW_MIN_WIDTH = 1024;

/** The plan to show: its id, its list record or the complete plan. */
export interface PhoneViewerInputs {
  sessionEntityId?: number;
  session?: SessionEntityBean;
  sessionEntityBean?: SessionEntityBean;
  /** Loads the complete plan again if it was not opened by its id. */
  loadAgain?: () => Promise<SessionEntityBean | undefined>;
}

/** Opens plans in the phone view. */
@Service()
export class PhoneViewerService {
  private readonly account = inject(UserAccountService);
  private readonly overlays = inject(OverlayService);
  private readonly platform = inject(Platform);

  /** Whether the screen is too narrow to read a plan as a page. */
  isNeeded(): boolean {
    return !this.platform.is('desktop') && innerWidth < PAGE_VIEW_MIN_WIDTH;
  }

  /** Resolves when the view is closed. */
  async open(inputs: PhoneViewerInputs): Promise<void> {
    const { SessionMobComponent } = await import('./session-mob.component');
    await this.overlays.open({
      component: SessionMobComponent,
      componentProps: { ...inputs, currentUser: this.account.currentUser() },
      cssClass: 'phonePlan',
      htmlAttributes: { 'aria-label': 'Session plan' },
      ...(isNativeApp() && {
        presentingElement: document.getElementById('main-content') ?? undefined,
      }),
    });
  }
}
