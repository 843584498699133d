/*
 * Decides what the user may do with an item or folder and starts the chosen action. Computed
 * signals derive the rights and drafts from the inputs and the signed-in user. Moving and asking
 * open another overlay and then close this menu without a result. Deleting and sharing keep it
 * open until they are done, then hand their result to the page through `finish`, which also works
 * if the menu has been closed meanwhile.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { UserAccountService } from '../../account/user-account.service';
import { asksForPupil, isOwn } from '../../account/user-record';
import { AddAnswerService } from '../../answers/add-answer.service';
import { threadAddress } from '../../answers/answer-thread';
import { AskModalService } from '../../answers/ask-question/ask-modal.service';
import { AskQuestionService } from '../../answers/ask-question.service';
import type { Attachment } from '../../answers/drafts';
import { sleep } from '../../core/timing';
import { canAttach } from '../../item/attachable';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { injectClose } from '../../ui/modal/own-overlay';
import { accessIn, mayChange } from '../folder-rights';
import { type Deletion, FolderUtilsService } from '../folder-utils.service';
import { MoveFolderComponent } from '../move-folder/move-folder.component';
import { type FolderItem, isFolder, isPlan, type SessionFolder, titleOf } from '../session-folder';
import { FolderSharingService } from '../share-modal/folder-sharing.service';
import { OptionsNavComponent } from './options-nav.component';

/**
 * Wait between deleting an item that is not a plan and closing the menu.
 */
const CLOSING_PAUSE = 500;

/**
 * `updated` tells the page to load its folder again, `deleted` to close the viewer of the deleted
 * item.
 */
export interface OptionsResult {
  /**
   * Set after sharing; deleting sets `deleted` alone.
   */
  updated?: boolean;
  deleted?: boolean;
}

/** The menu of an item or folder. */
@Component({
  selector: 'app-options-modal',
  imports: [IconComponent, IonSpinner, TranslatePipe],
  templateUrl: './options-modal.component.html',
  styleUrls: [
    '../options-dialog.scss',
    '../../ui/menu-list.scss',
    './options-modal.component.scss',
  ],
})
export class OptionsModalComponent {
  readonly file = input.required<SessionFolder | FolderItem>();
  readonly isPopover = input(false);
  readonly myFolders = input<SessionFolder[]>([]);
  readonly mySessionsAndDrills = input<FolderItem[]>([]);
  /** Whether the open folder is the user's root folder. */
  readonly hasBase = input(true);
  readonly parentFolder = input<SessionFolder>();
  /** Takes the result if the user has closed the menu before. */
  readonly late = input.required<(result: OptionsResult) => void>();

  private readonly overlays = inject(OverlayService);
  private readonly close = injectClose<OptionsResult>();
  private readonly backNavigation = inject(BackNavigationService);
  private readonly utils = inject(FolderUtilsService);
  private readonly sharing = inject(FolderSharingService);
  private readonly asking = inject(AskModalService);
  private readonly questions = inject(AskQuestionService);
  private readonly answers = inject(AddAnswerService);
  private readonly signedIn = inject(UserAccountService).currentUser();
  private readonly user = this.signedIn.user;

  /**
   * Both draft streams must emit as soon as they are subscribed to, otherwise `requireSync`
   * throws. In return the signals are never undefined before a first value.
   */
  private readonly questionDraft = toSignal(this.questions.questionDraft, { requireSync: true });
  private readonly myAnswer = toSignal(this.answers.answerDraft, { requireSync: true });
  /**
   * Also serves as a lock: while it is true, another press on delete is ignored.
   */
  protected readonly spinner = signal(false);

  protected readonly folder = computed(() => {
    const file = this.file();
    return isFolder(file) ? file : undefined;
  });
  protected readonly plan = computed(() => {
    const file = this.file();
    return isPlan(file) ? file : undefined;
  });
  protected readonly sender = computed(() => {
    const from = this.plan()?.receivedFrom;
    // A value of `true` says that the plan was received, but not from whom.
    return from === true ? undefined : from;
  });
  protected readonly title = computed(() => titleOf(this.file()));
  /**
   * Folders can't be attached, so neither kind of draft is offered for them.
   */
  private readonly canAttach = computed(() => {
    const file = this.file();
    return !isFolder(file) && canAttach(file, this.signedIn);
  });
  protected readonly hasQuestionDraft = computed(
    () => this.canAttach() && !!this.questionDraft().draft,
  );
  protected readonly hasAnswerDraft = computed(() => this.canAttach() && !!this.myAnswer().draft);
  /** In other users' folders, people may only move and delete their own items. */
  private readonly isTheirs = computed(() => {
    // `me` is undefined if there is no user record.
    const [file, parent, me] = [this.file(), this.parentFolder(), this.user?.userAccountId];
    // The whole class has received it, not one pupil.
    if (this.plan()?.receivedFrom) return !asksForPupil(this.signedIn);
    // Own items pass in any folder, and so does everything without a parent folder. Otherwise the
    // user's access to the parent decides.
    return isOwn(file, this.signedIn) || !parent || mayChange(accessIn(parent, me));
  });
  /**
   * Student accounts can't move anything, not even their own items.
   */
  protected readonly canMove = computed(() => !this.user?.isStudentUser && this.isTheirs());
  /**
   * Folders are not deleted from this menu; `delete` returns early for them as well.
   */
  protected readonly canDelete = computed(() => !this.folder() && this.isTheirs());
  protected readonly isShared = computed(() => !!this.folder()?.sharedUsers?.length);

  protected closeModal(): void {
    void this.close();
  }

  private async finish(result: OptionsResult): Promise<void> {
    // If closing reports that the menu was already gone, the result goes to `late`, so the page
    // still learns of the change.
    if (!(await this.close(result))) this.late()(result);
  }

  protected openMoveModal(): void {
    // The item is passed twice, because the first page takes it both as its `file` and as the item
    // to move. Later pages replace `file` with the opened folder.
    void this.overlays.open({
      component: OptionsNavComponent,
      componentProps: {
        rootPage: MoveFolderComponent,
        rootParams: {
          myFolders: this.myFolders(),
          mySessionsAndDrills: this.mySessionsAndDrills(),
          file: this.file(),
          fileToMove: this.file(),
          hasBase: this.hasBase(),
          parentFolder: this.parentFolder(),
        },
      },
      cssClass: 'moveModal',
    });
    // Open folders update by themselves.
    void this.close();
  }

  protected openQuestionMenu(): void {
    // The cast is not checked at run time, so this must not be called for a folder.
    const attachment = this.file() as Attachment;
    void this.asking.open({ attachment, hasAttachment: true, fromAnswers: false });
    void this.close();
  }

  protected goToMyAnswer(): void {
    const { answer, url } = this.myAnswer();
    // Keeps the answer and its thread address and attaches this item. This happens before leaving
    // for the thread, so the draft already holds the attachment by then.
    this.answers.updateAnswerDraft({
      answer,
      url,
      hasAttachment: true,
      attachment: this.file() as Attachment,
      draft: true,
    });
    void this.backNavigation.leaveFor(threadAddress({ pageName: url }), 'root');
  }

  protected async delete(): Promise<void> {
    if (this.spinner()) return;
    // Read before waiting, so the item stays the same throughout the deletion.
    const [file, plan] = [this.file(), this.plan()];
    // Narrows the type too: what is left is a plan or a media item.
    if (isFolder(file)) return;
    this.spinner.set(true);
    const outcome: Deletion = await (plan
      ? this.utils.deleteSession(plan)
      : this.utils.deleteMedia(file as never));
    // Plans skip the pause, and so does a deletion without an outcome.
    if (outcome && !plan) await sleep(CLOSING_PAUSE);
    this.spinner.set(false);
    // Without an outcome the menu stays open, with the spinner off, so the user can try again.
    if (outcome) void this.finish({ deleted: true });
  }

  protected async openShareModal(): Promise<void> {
    const folder = this.folder();
    // Asks for a reload only if the sharing dialog reports a change; otherwise this menu stays
    // open.
    if (folder && (await this.sharing.open(folder))) void this.finish({ updated: true });
  }
}
