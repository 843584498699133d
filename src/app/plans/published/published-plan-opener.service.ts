import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { queryOf } from '../../core/http/query';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { SETTINGS } from '../../core/settings';
import { NO_CODE } from '../../plan/published-link';
import type { SessionEntityBean } from '../../plan/session-plan';
import { PhoneViewerService } from '../../planner/phone-viewer/phone-viewer.service';
import { PlannerUtilService } from '../../planner/planner-util.service';
import { PlanPrintingService } from '../../printing/plan-printing.service';
import { isDocument } from '../summary/summary-rules';

/** The plan, or a record without an id if the pass code is missing or wrong. */
type Reply = (Partial<SessionEntityBean> & { waitSeconds?: number }) | null | undefined;

/** Why a plan doesn't open: the link leads nowhere, no answer came, or the user has no pass code. */
type Obstacle = 'gone' | 'unanswered' | 'locked';
/** "document" if the plan is an uploaded file, which opens in a window of its own. */
export type Outcome = Obstacle | 'closed' | 'document';

/** Opens plans by their public links, also for users without an account. */
@Service()
export class PublishedPlanOpenerService {
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly overlay = inject(LoadingOverlayService);
  private readonly phone = inject(PhoneViewerService);
  private readonly planner = inject(PlannerUtilService);
  private readonly printing = inject(PlanPrintingService);

  /**
   * Pass codes that worked, so that a plan can be opened again without typing. Kept until the page
   * is reloaded.
   */
  private readonly codes = new Map<string, string>();

  /** Resolves once the plan is closed again, or at once if it can't be opened. */
  async openPublished(publishId: string): Promise<Outcome> {
    const plan = await this.unlock(publishId);
    if (typeof plan === 'string') return plan;
    if (isDocument(plan)) return (await this.printing.openPDF(plan)) ? 'document' : 'unanswered';
    plan.publishedPage = true;
    const loadAgain = () => this.loadAgain(publishId);
    if (this.phone.isNeeded()) await this.phone.open({ sessionEntityBean: plan, loadAgain });
    else await this.planner.open(plan, false, false, loadAgain);
    return 'closed';
  }

  /** Resolves to undefined if there is no answer, or if the link needs another pass code by now. */
  private async loadAgain(publishId: string): Promise<SessionEntityBean | undefined> {
    const reply = await this.read(publishId, this.codes.get(publishId) ?? NO_CODE);
    if (!reply?.sessionEntityId) return undefined;
    return { ...(reply as SessionEntityBean), publishedPage: true };
  }

  /** Asks for the pass code until it is right or the user cancels. */
  private async unlock(publishId: string): Promise<SessionEntityBean | Obstacle> {
    let code = this.codes.get(publishId) ?? NO_CODE;
    for (;;) {
      const typed = code;
      const reply = await this.overlay.during(() => this.read(publishId, typed));
      if (reply === undefined) return 'unanswered';
      if (!reply || !Object.keys(reply).length) return 'gone';
      if (reply.sessionEntityId) {
        this.codes.set(publishId, code);
        return reply as SessionEntityBean;
      }
      const next = await this.askForCode(retryMessage(code, reply.waitSeconds));
      if (next === undefined) return 'locked';
      code = next;
    }
  }

  /** Resolves to undefined if the server didn't answer. */
  private async read(publishId: string, code: string): Promise<Reply> {
    const address = `${this.mainServer}/drills/OPS.do?${queryOf({ id: publishId, p: code })}`;
    return firstValueFrom(this.api.absoluteGet<Reply>(address)).catch(() => undefined);
  }

  private async askForCode(message: string): Promise<string | undefined> {
    const { data } = await this.alerts.open<{ code: string }>({
      header: 'This session is protected',
      message,
      inputs: [
        {
          name: 'code',
          // In a password field, the browser would offer the account's password.
          type: 'text',
          placeholder: 'Enter Password',
          attributes: {
            'aria-label': 'Passcode',
            autocapitalize: 'none',
            autocomplete: 'off',
            autocorrect: 'off',
            spellcheck: false,
            style: { '-webkit-text-security': 'disc' },
          },
        },
      ],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Open', role: 'submit' },
      ],
    });
    return data?.code.trim();
  }
}

/** After many wrong codes, the server refuses further tries for `waitSeconds`. */
function retryMessage(code: string, waitSeconds = 0): string {
  const wait = `${waitSeconds} ${waitSeconds === 1 ? 'second' : 'seconds'}`;
  if (waitSeconds) return `Too many wrong passcodes. Please try again in ${wait}.`;
  return code === NO_CODE
    ? 'Ask the person who sent you the link for the passcode.'
    : 'That was not the right passcode. Please try again.';
}
