import { inject, Service } from '@angular/core';
import { WaysOutService } from '../../item/ways-out.service';
import { OpenSessionService } from '../../planner/open-session.service';
import { type PlanChoice, viewerChoices } from '../../planner/options/plan-choices';
import { PlanOptionsService } from '../../planner/options/plan-options.service';
import { PlannerUtilService } from '../../planner/planner-util.service';
import { SessionEntityBean } from '../../plan/session-plan';
import { PlanPrintingService } from '../../printing/plan-printing.service';
import { planAddress, type PlanSummary } from '../published-plan';
import { isDocument } from './summary-rules';

/** What the buttons of a plan's page do. */
@Service()
export class PlanActionsService {
  private readonly opener = inject(OpenSessionService);
  private readonly menu = inject(PlanOptionsService);
  private readonly planner = inject(PlannerUtilService);
  private readonly printing = inject(PlanPrintingService);
  private readonly ways = inject(WaysOutService);

  /**
   * The whole plan: its pages, or its document where it has nothing else. Resolves with the place of
   * its picture when that has changed meanwhile.
   */
  async viewSession(plan: PlanSummary, isOwner: boolean): Promise<string | undefined> {
    if (isDocument(plan)) {
      await this.printing.openPDF(whole(plan));
      return undefined;
    }
    const left = await this.opener.open(plan.sessionEntityId, isOwner);
    return left ? left.directory : undefined;
  }

  /** Asks what to do with one's own plan, and does it; whether the plan is gone. */
  async options(event: Event, plan: PlanSummary, isOwner: boolean): Promise<boolean> {
    const record = Object.assign(whole(plan), { canEdit: isOwner || !!plan.canEdit });
    const isOffered = ({ action }: PlanChoice) => action !== 'close';
    const action = await this.menu.choose(event, viewerChoices(record).filter(isOffered));
    if (action === 'delete') return this.menu.delete(record);
    if (action === 'printPreview') await this.preview(record, isOwner);
    else if (action) await this.menu.run(action, record);
    return false;
  }

  private async preview(plan: SessionEntityBean, isOwner: boolean): Promise<void> {
    const { sessionEntityId } = plan;
    const inputs = { sessionEntityId, canEdit: isOwner };
    if (await this.printing.showPreview(inputs, plan)) {
      await this.planner.load(sessionEntityId, isOwner, true);
    }
  }

  /** The stored document; plans that have none get one made now. */
  async openPDF(plan: PlanSummary): Promise<void> {
    if (plan.pdfUrl || plan.resourceLocation) await this.printing.openPDF(whole(plan));
    else await this.printing.printPDF(plan);
  }

  /** From a dialog to the plan's own place in the library. */
  toLibrary(plan: PlanSummary): void {
    void this.ways.toLibrary(planAddress(plan));
  }
}

/** Lists send a part of a plan; what opens documents reads every field. */
function whole(plan: PlanSummary): SessionEntityBean {
  return Object.assign(new SessionEntityBean(), plan, { modified: false });
}
