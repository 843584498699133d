/*
 * Lets a folder's owner change its shares and returns the folder as it stands afterwards. The
 * dialog and this service share one array: the dialog adds a promise for each change it sends, and
 * the service waits for them once the dialog has closed. Then it reads the folder again and
 * updates the list of folders.
 */
import { inject, Service } from '@angular/core';
import { catchError, firstValueFrom, of } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { FoldersService } from '../folders.service';
import type { SessionFolder } from '../session-folder';
import { ShareModalComponent } from './share-modal.component';

const NO_ACCESS =
  'Unfortunately there was an error whilst trying opening the sharing preferences. If you do not own this folder you may not have permission to change preferences';

/** Opens the sharing dialog for the owner of a folder. */
@Service()
export class FolderSharingService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly alerts = inject(AlertService);
  private readonly folders = inject(FoldersService);
  private readonly overlays = inject(OverlayService);

  /** Resolves to the folder with its new shares; to undefined if nothing was changed. */
  async open(folder: SessionFolder): Promise<SessionFolder | undefined> {
    // A missing id becomes NaN, which equals nothing, so without a user or an author the dialog
    // stays closed.
    if (Number(this.account.currentUser().user?.userAccountId) !== Number(folder.authorId)) {
      await this.alerts.say(NO_ACCESS, 'No Access');
      return undefined;
    }
    const changes: Promise<unknown>[] = [];
    await this.overlays.open({
      component: ShareModalComponent,
      componentProps: { folder, changes },
      cssClass: 'share-modal-folder',
      backdropDismiss: false,
      keyboardClose: false,
    });
    if (!changes.length) return undefined;
    // The dialog can close while changes are still on their way; reading the folder before they
    // end could return the old shares.
    await Promise.all(changes);
    return this.readAgain(folder);
  }

  private async readAgain(folder: SessionFolder): Promise<SessionFolder> {
    const query = { sfId: folder.sessionFolderId };
    const request = this.api
      .getKv<{ folder?: SessionFolder } | null>('drills/Docs/FindFolder.do', query)
      .pipe(catchError(() => of(null)));
    // If the read fails or brings no folder, the one passed in is used, so the caller still gets a
    // folder after a change.
    const fresh = (await firstValueFrom(request))?.folder ?? folder;
    this.folders.updateFolderInList(fresh);
    return fresh;
  }
}
