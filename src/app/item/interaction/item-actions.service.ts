import { type DestroyRef, inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { UserActionService } from '../../account/user-action.service';
import { AddAnswerService } from '../../answers/add-answer.service';
import { AskModalService } from '../../answers/ask-question/ask-modal.service';
import { AnalyticsService } from '../../core/analytics.service';
import { SectionServices } from '../../frame/sections';
import { NoticeService } from '../../ui/notice.service';
import { ClipboardService } from '../../clipboard/clipboard.service';
import { PlannerUtilService } from '../../planner/planner-util.service';
import type { IDrill } from '../../core/records/drill';
import { whenNeverDone } from '../../account/first-time';
import type { MenuItem } from './menu-item';

/** Takes an item where somebody waits for it: the clipboard, a question, an answer or a plan. */
@Service()
export class ItemActionsService {
  private readonly analytics = inject(AnalyticsService);
  private readonly answers = inject(AddAnswerService);
  private readonly asking = inject(AskModalService);
  private readonly clipboard = inject(ClipboardService);
  private readonly nav = inject(NavController);
  private readonly notices = inject(NoticeService);
  private readonly planner = inject(PlannerUtilService);
  private readonly sections = inject(SectionServices);
  private readonly userActions = inject(UserActionService);

  /** Notes that the menu was opened; `showTryThis` is called for who never used the clipboard. */
  noteOpened(destroyRef: DestroyRef, showTryThis: () => void): void {
    const opened = 'openedInteractionButton';
    whenNeverDone(this.userActions, opened, destroyRef, () =>
      this.userActions.recordUserAction(opened),
    );
    whenNeverDone(this.userActions, 'usedClipboard', destroyRef, showTryThis);
    this.analytics.logEvent('opened_interaction_button');
  }

  async addToClipboard({ drill, sketch }: MenuItem): Promise<void> {
    this.userActions.recordUserAction('usedClipboard');
    this.analytics.logEvent('hit_add_to_clipboard');
    void this.sections.get('levelUp').then((levelUp) => levelUp?.getlevelUp());
    if (drill) await this.clipboard.addDrillToClipboard(drill);
    else await this.clipboard.addSketchToClipboard(sketch);
    // The clipboard shows itself, but nobody sees it behind a dialog.
    const isHidden = !!document.querySelector('ion-modal:not(.interactionModal)');
    if (isHidden) this.notices.show('fas-paste', 'drill.intModal.saved');
  }

  /** Adds several drills, slowly enough to follow with the eyes. */
  addInTurn(drills: IDrill[]): void {
    this.analytics.logEvent('shown_clipboard_runthrough');
    drills.forEach((drill, index) =>
      setTimeout(() => void this.clipboard.addDrillToClipboard(drill), index * 1250),
    );
  }

  /** Opens a new question about the item, or the open draft with the item in it. */
  askWith({ drill, sketch }: MenuItem): void {
    this.userActions.recordUserAction('askQuestionWithDrill');
    const attachment = drill ?? sketch;
    void this.asking.open({ attachment, hasAttachment: true, fromAnswers: false });
  }

  async addToAnswer({ drill, sketch }: MenuItem): Promise<void> {
    const { answer, url } = await firstValueFrom(this.answers.answerDraft);
    const attachment = drill ?? sketch;
    this.answers.updateAnswerDraft({ answer, hasAttachment: true, attachment, url, draft: true });
    await this.nav.navigateRoot(`/app${url}`);
  }

  addToPlan({ drill, sketch }: MenuItem): void {
    this.planner.doInsert(drill ? this.clipboard.practiceVariantFromIDrill(drill) : sketch);
  }
}
