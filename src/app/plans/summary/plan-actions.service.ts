import { inject, Service } from '@angular/core';
import { LibraryNavigationService } from '../../item/library-navigation.service';
import type { SessionEntityBean } from '../../plan/session-plan';
import { OpenSessionService } from '../../planner/open-session.service';
import { type PlanAction, viewerChoices } from '../../planner/options/plan-choices';
import { PlanOptionsService } from '../../planner/options/plan-options.service';
import { PlannerUtilService } from '../../planner/planner-util.service';
import { PlanPrintingService } from '../../printing/plan-printing.service';
import { withAllFields } from '../plan-record.service';
import { planAddress, type PlanSummary } from '../published-plan';
import { isDocument } from './summary-rules';

/** Actions behind the buttons of a plan's page. */
@Service()
export class PlanActionsService {
  private readonly opener = inject(OpenSessionService);
  private readonly menu = inject(PlanOptionsService);
  private readonly planner = inject(PlannerUtilService);
  private readonly printing = inject(PlanPrintingService);
  private readonly libraryNavigation = inject(LibraryNavigationService);

  /** Opens the plan, or its document if it has no pages. Resolves when the user is done with it. */
  viewSession(plan: PlanSummary): Promise<void> {
    return this.opener.open(plan.sessionEntityId, plan);
  }

  /**
   * Shows the menu for the user's own plan and runs the chosen action. Resolves to true if the plan
   * was deleted.
   */
  async options(event: Event, plan: PlanSummary, isOwner: boolean): Promise<boolean> {
    const record = Object.assign(withAllFields(plan), { canEdit: isOwner || !!plan.canEdit });
    const isFile = isDocument(plan);
    // An uploaded document has no pages to preview.
    const hidden: PlanAction[] = isFile ? ['close', 'printPreview'] : ['close'];
    const choices = viewerChoices(record).filter((one) => !hidden.includes(one.action));
    const action = await this.menu.choose(event, choices);
    if (action === 'delete') return this.menu.delete(record);
    if (action === 'printPreview') await this.preview(record, isOwner);
    else if (isFile && action === 'printPDF') await this.printing.openPDF(record);
    // Documents are only shared by mail.
    else if (isFile && action === 'sharePlan') await this.menu.run('mail', record);
    else if (action) await this.menu.run(action, record);
    return false;
  }

  private async preview(plan: SessionEntityBean, isOwner: boolean): Promise<void> {
    const { sessionEntityId } = plan;
    const inputs = { sessionEntityId, canEdit: isOwner };
    if (await this.printing.showPreview(inputs, plan)) {
      await this.planner.load(sessionEntityId, true);
    }
  }

  /** Opens the stored document, or creates one if there is none. */
  async openPDF(plan: PlanSummary): Promise<void> {
    if (plan.pdfUrl || plan.resourceLocation) await this.printing.openPDF(withAllFields(plan));
    else await this.printing.printPDF(plan);
  }

  /** Closes open dialogs, then opens the plan in the library. */
  toLibrary(plan: PlanSummary): void {
    void this.libraryNavigation.toLibrary(planAddress(plan));
  }
}
