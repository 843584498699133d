/*
 * Offers the actions on an open folder and tells the folder's page what came of them. Each action
 * first checks the user's access, then asks or opens a dialog, and only then sends anything. A
 * success ends in finish, which hands over the change through the closing menu or, if that is
 * gone, through the late callback. Failures are shown to the user and leave the menu as it is.
 * Deleting is stricter than the other actions: it needs the owner, and certain subfolders block
 * it.
 */
import { Component, inject, input, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { sendAndConfirm, failureMessage } from '../../core/http/send-and-confirm';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { readJson } from '../../core/read-json';
import { sleep } from '../../core/timing';
import { ToastService } from '../../core/toast.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { injectClose } from '../../ui/modal/own-overlay';
import { AddFolderComponent, type AddFolderResult } from '../add-folder/add-folder.component';
import { accessIn, mayChange } from '../folder-rights';
import { FolderUtilsService } from '../folder-utils.service';
import { FoldersService } from '../folders.service';
import type { FolderContents, SessionFolder } from '../session-folder';

/** Result of the menu, so that the folder's page can update. */
export type FolderChange =
  | { hasBeenDeleted: true }
  | { hasBeenUpdated: true; name: string; description: string }
  | { privacyUpdatedData: SessionFolder };

/** Longest wait for the folder's current texts; ms. */
const TIMEOUT_MS = 5000;
const NO_ACCESS = 'You can not edit this folder as you do not have edit access.';
const LOSES_NOTHING =
  'You will not delete the sessions inside the folder, they will be marked as having no folder in "Home". To remove the sessions, you must do so individually.';

/** The settings menu of the open folder: rename, delete, make public or private. */
@Component({
  selector: 'app-settings-popover',
  imports: [IconComponent, IonSpinner],
  template: `
    <button type="button" (click)="checkEdit()"><app-icon name="fal-pencil-alt" /> Edit</button>
    <button type="button" (click)="checkFolder()">
      @if (isDeleting()) {
        <ion-spinner aria-label="Deleting" />
      } @else {
        <app-icon name="fal-trash-alt" />
      }
      Delete
    </button>
    <button type="button" (click)="changeLiveAlert()">
      <app-icon [name]="folder().live ? 'far-eye-slash' : 'far-eye'" />
      {{ folder().live ? 'Make Private' : 'Make Public' }}
    </button>
  `,
  styleUrls: ['../options-dialog.scss', '../../ui/menu-list.scss'],
})
export class SettingsPopoverComponent {
  readonly folder = input.required<SessionFolder>();
  /** All contents of the folder, including those hidden by a filter. */
  readonly folderContents = input<FolderContents>({});
  /** Takes the result if the user has closed the menu before. */
  readonly late = input.required<(change: FolderChange) => void>();

  private readonly folders = inject(FoldersService);
  private readonly utils = inject(FolderUtilsService);
  private readonly alerts = inject(AlertService);
  private readonly toasts = inject(ToastService);
  private readonly overlays = inject(OverlayService);
  private readonly loading = inject(LoadingOverlayService);
  private readonly account = inject(UserAccountService);
  protected readonly isDeleting = signal(false);

  /**
   * Computed anew at each call, so a changed folder input or user counts at once.
   */
  private access() {
    return accessIn(this.folder(), this.account.currentUser().user?.userAccountId);
  }

  private readonly close = injectClose<FolderChange>();

  /**
   * A falsy result of close means that the menu could not deliver the change, so the callback
   * takes it. Without this the page would go on showing the old folder.
   */
  private async finish(change: FolderChange): Promise<void> {
    if (!(await this.close(change))) this.late()(change);
  }

  protected async checkEdit(): Promise<void> {
    if (!mayChange(this.access())) return this.alerts.say(NO_ACCESS, 'No Edit Access!', 'Okay');
    // The dialog gets freshly read texts, because saving a form filled with old ones could
    // overwrite a change from elsewhere.
    const folder = await this.loading.during(() => this.readNow());
    const { data } = await this.overlays.open<AddFolderResult>({
      component: AddFolderComponent,
      componentProps: { folder, update: true },
      cssClass: 'folder-dialog',
    });
    // Closing the dialog without saving gives no data, and then the page has nothing to update.
    if (!data || !('folderUpdated' in data)) return;
    void this.finish({ hasBeenUpdated: true, name: data.name, description: data.description });
  }

  /** Loads the folder's texts, which another device may have changed since the page was opened. */
  private async readNow(): Promise<SessionFolder> {
    const folder = this.folder();
    // A failed read becomes undefined, and spreading undefined adds nothing, so the dialog then
    // starts from the folder as it was opened. The race limits the wait to TIMEOUT_MS. Stored
    // fields come last in the spread and so replace the older ones.
    const reading = this.folders.readStored(folder.sessionFolderId).catch(() => undefined);
    return { ...folder, ...(await Promise.race([reading, sleep(TIMEOUT_MS)])) };
  }

  protected async checkFolder(): Promise<void> {
    // The button stays clickable while the spinner shows, so this stops a second deletion.
    if (this.isDeleting()) return;
    if (this.access() !== 'owner') {
      const message = 'You can not delete this folder as you are not the owner.';
      return this.alerts.say(message, 'Folder delete failed!', 'Okay');
    }
    // Subfolders are checked before the question, so nobody confirms a deletion that is then
    // turned down.
    const obstacle = this.obstacle();
    if (obstacle) {
      const header = 'This folder can not be deleted as it contains sub folders!';
      return this.alerts.say(obstacle, header, 'Okay');
    }
    // Three shares give "3 people will lose access", one gives "1 person"; with none the sentence
    // is left out.
    const { length: count } = this.folder().sharedUsers ?? [];
    const people = count === 1 ? '1 person' : `${count} people`;
    const question = count
      ? `${LOSES_NOTHING} ${people} will lose access to the folder.`
      : LOSES_NOTHING;
    if (await this.alerts.confirm(question, 'Permanently Delete Folder?')) await this.delete();
  }

  /**
   * Says what to do about subfolders before this folder can be deleted. Those of people without
   * access to it don't matter.
   */
  private obstacle(): string | undefined {
    const { authorId: owner, sharedUsers = [] } = this.folder();
    const { folders = [] } = this.folderContents();
    // The maker counts before the author. With owner 7, a subfolder with authorId 7 and no madeBy
    // blocks the deletion here, while one with authorId 7 and madeBy 12 belongs to 12 and is left
    // to the loop below. Number makes ids comparable whether they come as text or as numbers.
    if (folders.some(({ authorId, madeBy }) => Number(madeBy ?? authorId) === Number(owner))) {
      return 'You will have to delete sub folders before being able to delete this folder';
    }
    // Only the first subfolder of a person with access is named. If there are several, the next
    // one shows up when the user tries again.
    for (const { authorId, folderName, madeBy } of folders) {
      const author = sharedUsers.find(
        ({ userAccount }) => Number(userAccount.userAccountId) === Number(madeBy ?? authorId),
      );
      if (!author) continue;
      const name = author.userAccount.fullName ?? 'a colleague';
      return `“${folderName}” belongs to ${name}. Change their access to this folder to “No Access”, then you can delete it. They keep “${folderName}”.`;
    }
    return undefined;
  }

  private async delete(): Promise<void> {
    this.isDeleting.set(true);
    try {
      const request = this.folders.deleteFolder(this.folder());
      await this.utils.runDeletion(this.folder(), request, 'folder');
      // Reached only if the deletion did not throw, so the page never hears of a deletion that
      // failed.
      void this.finish({ hasBeenDeleted: true });
    } catch (error) {
      const refused = 'There was an error deleting this folder';
      const message = failureMessage(error, refused, 'this folder was deleted');
      await this.alerts.say(message, 'Folder Delete Failed');
    } finally {
      this.isDeleting.set(false);
    }
  }

  protected async changeLiveAlert(): Promise<void> {
    if (!mayChange(this.access())) return this.alerts.say(NO_ACCESS, 'No Edit Access', 'Cancel');
    // The labels name the state after the change: a public folder offers "Make Private".
    const [header, wanted] = this.folder().live
      ? ['Make Private', 'Private']
      : ['Make Public', 'Public'];
    const question = `Are you sure that you want set this folder as ${wanted}?`;
    if (await this.alerts.confirm(question, header)) await this.changeLive();
  }

  private async changeLive(): Promise<void> {
    const { live, sessionFolderId: sfId } = this.folder();
    const query = { includeSubFolders: false, sfId, live: !live };
    // Gives the folder only if it has the wanted state, otherwise a falsy value. For a public
    // folder the wanted value is false, and a reply without the live field counts as private, so
    // it passes. The last operand matters when there is no folder at all: that would look private,
    // too, but yields undefined.
    const asWanted = (folder?: SessionFolder) => !!folder?.live === !live && folder;
    try {
      // The reply and the stored folder are held to the same test, so either can show that the
      // change took place.
      const folder = await sendAndConfirm(this.folders.changeLiveAction(query), {
        read: (reply) => asWanted(readJson(reply)),
        find: async () => asWanted(await this.folders.readStored(sfId)),
      });
      void this.toasts.presentSuccess('Folder Updated!');
      void this.finish({ privacyUpdatedData: folder });
    } catch (error) {
      const refused = 'The folder was not changed. Please try again.';
      void this.toasts.presentToast(failureMessage(error, refused, 'the folder was changed'));
    }
  }
}
