/*
 * Presents the staff menu as a popover, waits until it is dismissed and then runs the chosen tool.
 * Printing and the dropping of stored copies are handed to other services and awaited, so the
 * returned wish arrives after they have finished. That wish tells the caller what is left to do,
 * and undefined means nothing.
 */
import { inject, Service } from '@angular/core';
import { PopoverController } from '@ionic/angular/popover-controller';
import { ToastService } from '../../../core/toast.service';
import { SavedPlanService } from '../../../planner/saved-plan.service';
import { PlanPrintingService } from '../../../printing/plan-printing.service';
import type { PlanSummary } from '../../published-plan';
import type { StaffAction } from './session-admin-options.component';

/** What the page itself has to do after a staff tool. */
export type StaffWish = 'view' | 'editSummary' | 'makeThumbnail' | 'newThumbnail' | undefined;

const ALL_PICTURES = '/thumbnail/upload/sessions/*';

/** Tools for those who look after the library. */
@Service()
export class StaffToolsService {
  private readonly popovers = inject(PopoverController);
  private readonly printing = inject(PlanPrintingService);
  private readonly saved = inject(SavedPlanService);
  private readonly toasts = inject(ToastService);

  async open(event: Event, session: PlanSummary): Promise<StaffWish> {
    const { SessionAdminOptionsComponent } = await import('./session-admin-options.component');
    // The keys of componentProps have to match the menu's inputs; session is a required one there.
    // The event places the popover next to the button that was clicked.
    const popover = await this.popovers.create({
      component: SessionAdminOptionsComponent,
      componentProps: { session },
      event,
      mode: 'ios',
      cssClass: 'sessionOptions',
      htmlAttributes: { 'aria-label': 'Staff tools' },
    });
    await popover.present();
    // Resolves when the popover has closed. Data is the value the menu closed with, or undefined
    // if the user tapped outside, and then no tool runs.
    const { data } = await popover.onDidDismiss<StaffAction>();
    return data && this.run(data, session);
  }

  private async run(action: StaffAction, session: PlanSummary): Promise<StaffWish> {
    const { resourceLocation, sessionEntityId } = session;
    switch (action) {
      case 'view':
      case 'editSummary':
        return action;
      case 'regenerateThumb':
        return 'makeThumbnail';
      case 'republish':
        return this.republish(sessionEntityId);
      case 'preview':
        await this.printing.showPreview({ sessionEntityId }, session);
        return undefined;
      case 'clearCloudFront':
        await this.saved.dropCopies(ALL_PICTURES);
        return undefined;
      // The copies are dropped before the wish is returned, so that lists refreshed afterwards
      // don't get the old picture from them. The part of the location from '/i/' on is cut off and
      // replaced by a star.
      case 'newThumb':
        // The new picture has an address of its own; only documents keep theirs.
        if (resourceLocation)
          await this.saved.dropCopies(`/thumbnail${resourceLocation.split('/i/')[0]}*`);
        return 'newThumbnail';
    }
  }

  private async republish(sessionEntityId: number): Promise<StaffWish> {
    const result = await this.printing.republish(sessionEntityId);
    if (!result) return undefined;
    const isDone = result === 'uploadSuccess';
    // Not awaited, so the caller can go on while the toast is still showing.
    void this.toasts.presentToast(isDone ? 'Sucessfully uploaded' : 'Upload Error');
    return 'newThumbnail';
  }
}
