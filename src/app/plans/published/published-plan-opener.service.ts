import { inject, Service } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { queryOf } from '../../core/http/query';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { SETTINGS } from '../../core/settings';
import { PhoneViewerService } from '../../planner/phone-viewer/phone-viewer.service';
import { PlannerUtilService } from '../../planner/planner-util.service';
import { NO_CODE } from '../../plan/published-link';
import type { SessionEntityBean } from '../../plan/session-plan';

/** The plan, or a record without an id if the pass code is missing or wrong. */
type Reply = (Partial<SessionEntityBean> & { waitSeconds?: number }) | null | undefined;

/** Opens plans by their public links, also for users without an account. */
@Service()
export class PublishedPlanOpenerService {
  private readonly alerts = inject(AlertController);
  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly overlay = inject(LoadingOverlayService);
  private readonly phone = inject(PhoneViewerService);
  private readonly planner = inject(PlannerUtilService);

  /**
   * Pass codes that worked, so that a plan can be opened again without typing. Kept until the page
   * is reloaded.
   */
  private readonly codes = new Map<string, string>();

  /** Resolves to false if the plan can't be opened, and to true once it is closed again. */
  async openPublished(publishId: string): Promise<boolean> {
    const plan = await this.unlock(publishId);
    if (!plan) return false;
    plan.publishedPage = true;
    if (this.phone.isNeeded()) {
      await this.phone.open({ sessionEntityBean: plan });
      return true;
    }
    await this.planner.open(plan);
    return true;
  }

  /** Asks for the pass code until it is right or the user cancels. */
  private async unlock(publishId: string): Promise<SessionEntityBean | undefined> {
    let code = this.codes.get(publishId) ?? NO_CODE;
    for (;;) {
      const typed = code;
      const reply = await this.overlay.during(() => this.read(publishId, typed));
      if (!reply || !Object.keys(reply).length) return undefined;
      if (reply.sessionEntityId) {
        this.codes.set(publishId, code);
        return reply as SessionEntityBean;
      }
      const next = await this.askForCode(whyAgain(code, reply.waitSeconds));
      if (next === undefined) return undefined;
      code = next;
    }
  }

  private async read(publishId: string, code: string): Promise<Reply> {
    const address = `${this.mainServer}/drills/OPS.do?${queryOf({ id: publishId, p: code })}`;
    return firstValueFrom(this.api.absoluteGet<Reply>(address)).catch(() => undefined);
  }

  private async askForCode(message: string): Promise<string | undefined> {
    const alert = await this.alerts.create({
      header: 'This session is protected',
      message,
      inputs: [
        {
          name: 'code',
          type: 'password',
          placeholder: 'Enter Password',
          attributes: { 'aria-label': 'Passcode', autocomplete: 'off' },
        },
      ],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Open', role: 'submit' },
      ],
      cssClass: 'normal-alert',
      backdropDismiss: false,
    });
    await alert.present();
    await alert.querySelector('input')?.focus();
    const { role, data } = await alert.onDidDismiss();
    return role === 'submit' ? data?.values?.code : undefined;
  }
}

/** After many wrong codes, the server refuses further tries for `waitSeconds`. */
function whyAgain(code: string, waitSeconds = 0): string {
  if (waitSeconds) return `Too many wrong passcodes. Please try again in ${waitSeconds} seconds.`;
  return code === NO_CODE
    ? 'Ask the person who sent you the link for the passcode.'
    : 'That was not the right passcode. Please try again.';
}
