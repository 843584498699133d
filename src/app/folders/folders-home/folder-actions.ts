import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { FoldersService } from '../folders.service';
import type { FolderItem, SessionFolder } from '../session-folder';
import { FolderSharingService } from '../share-modal/folder-sharing.service';
import { FolderDialogs } from './folder-dialogs.service';
import { FolderView } from './folder-view';
import { ItemOpener } from './item-opener';
import { OpenFolder } from './open-folder';

/** Actions behind the buttons of a folder's page. */
@Injectable()
export class FolderActions {
  private readonly open = inject(OpenFolder);
  private readonly view = inject(FolderView);
  private readonly opener = inject(ItemOpener);
  private readonly dialogs = inject(FolderDialogs);
  private readonly sharing = inject(FolderSharingService);
  private readonly folders = inject(FoldersService);
  private readonly router = inject(Router);

  async openMore(event: Event, file: SessionFolder | FolderItem): Promise<void> {
    event.stopPropagation();
    const result = await this.dialogs.options(event, {
      file,
      // All folders, not only those found by a search, because items can be moved to any of them.
      myFolders: this.open.contents()?.folders ?? [],
      mySessionsAndDrills: this.view.ordered(),
      hasBase: this.open.isRoot(),
      parentFolder: this.open.record(),
    });
    if (result?.deleted) this.opener.leave(file as FolderItem);
    if (result?.updated) this.open.getParams(true);
  }

  async openCog(event: Event): Promise<void> {
    event.stopPropagation();
    const button = event.target as HTMLElement;
    const stack = button.closest('ion-nav');
    const folder = this.open.record();
    if (!folder) return;
    const change = await this.dialogs.settings(event, folder, this.open.whole() ?? {});
    if (!change) return;
    if ('hasBeenDeleted' in change) {
      this.folders.dropFolder(folder);
      // Reload the root folder, because the deleted folder's items have moved there.
      this.folders.getFoldersGetFresh(this.open.personalId());
      // The user may have closed the menu and opened another page before the folder was deleted.
      if (!button.checkVisibility()) return;
      if (this.open.isHub()) void stack?.pop();
      else void this.router.navigateByUrl('/app/folders');
    } else if ('hasBeenUpdated' in change) {
      this.take({ ...folder, folderName: change.name, description: change.description });
    } else this.take(change.privacyUpdatedData);
  }

  async openShareModal(): Promise<void> {
    const folder = this.open.record();
    const shared = folder && (await this.sharing.open(folder));
    if (!shared) return;
    this.take(shared);
    this.open.getParams(true);
  }

  /** Updates the folder on all pages and lists that show it. */
  private take(folder: SessionFolder): void {
    const last = this.folders.getFolder;
    if (!last || last.sessionFolderId === folder.sessionFolderId) this.folders.getFolder = folder;
    this.folders.updateFolderInList(folder);
  }

  async openFilter(): Promise<void> {
    const filter = await this.dialogs.filter({
      ...this.view.filter(),
      myFolders: this.open.whole() ?? {},
      sessionsAndDrills: this.view.ordered(),
    });
    if (filter) this.view.filter.set(filter);
  }
}
