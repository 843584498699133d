import { inject, Service } from '@angular/core';
import { sendAndConfirm } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../folders.service';
import { type FolderMedia, type FolderPlan, isFolder, isPlan, keyOf } from '../session-folder';
import type { Movable } from './movable';

/** Moves an item on the server, then in all open folders. */
@Service()
export class FolderMover {
  private readonly folders = inject(FoldersService);
  private readonly toasts = inject(ToastService);

  /**
   * Moves an item; `isShared` tells whether others can open the destination. Rejects if the server
   * did not move the item; it then stays in its folder.
   */
  async move(file: Movable, destination: number, isShared = false): Promise<void> {
    const { folders } = this;
    if (isFolder(file)) {
      const moved = await folders.updateFolder(file, { parentSessionFolderId: destination });
      folders.pluckFolder(file);
      folders.updateFolderInList(moved);
      return this.notify('folder');
    }
    const terms = { read: () => true, find: () => this.isIn(destination, file) };
    const moved = { ...file, sessionFolderId: destination };
    if (isPlan(file)) {
      const query = { seId: file.sessionEntityId, mtId: destination };
      await sendAndConfirm(folders.moveSession(query), terms);
      folders.pluckSession(file);
      folders.updateSession(moved as typeof file);
      // Only the user's own link to a received plan moves.
      return this.notify('session', isShared && !!file.receivedFrom);
    }
    const query = {
      cpId: file.customPracticeId,
      sessionFolderId: destination,
      forward: 'ajax',
    };
    await sendAndConfirm(folders.moveMedia(query), terms);
    folders.pluckMedia(file as FolderMedia);
    folders.updateMedia(moved as FolderMedia);
    this.notify('file');
  }

  private async isIn(destination: number, file: FolderPlan | FolderMedia): Promise<boolean> {
    const { sessions = [], media = [] } = await this.folders.readNow(destination);
    return [...sessions, ...media].some((one) => keyOf(one) === keyOf(file));
  }

  private notify(kind: string, isUnseen = false): void {
    const moved = `Your ${kind} has been moved`;
    if (isUnseen) void this.toasts.presentSuccess(`${moved}. Only you see it there.`, 6000);
    else void this.toasts.presentSuccess(moved);
  }
}
