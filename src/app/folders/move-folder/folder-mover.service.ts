import { inject, Service } from '@angular/core';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../folders.service';
import { changed } from '../server-change';
import { type FolderMedia, type FolderPlan, isFolder, isPlan, keyOf } from '../session-folder';
import type { Movable } from './movable';

/** Moves a thing on the server, and then in every folder that is open. */
@Service()
export class FolderMover {
  private readonly folders = inject(FoldersService);
  private readonly toasts = inject(ToastService);

  /** False when the server did not move it: then it stays where it was everywhere. */
  async move(file: Movable, destination: number): Promise<boolean> {
    const { folders } = this;
    if (isFolder(file)) {
      const moved = await folders.updateFolder(file, { parentSessionFolderId: destination });
      if (!moved) return false;
      folders.pluckFolder(file);
      folders.updateFolderInList(moved);
      return this.told('folder');
    }
    const moved = { ...file, sessionFolderId: destination };
    if (isPlan(file)) {
      const query = { seId: file.sessionEntityId, mtId: destination };
      const isMoved = !!(await changed(folders.moveSession(query)));
      if (!isMoved && !(await this.isIn(destination, file))) return false;
      folders.pluckSession(file);
      folders.updateSession(moved as typeof file);
      return this.told('session');
    }
    const query = {
      cpId: file.customPracticeId,
      sessionFolderId: destination,
      forward: 'ajax',
    };
    const isMoved = !!(await changed(folders.moveMedia(query)));
    if (!isMoved && !(await this.isIn(destination, file))) return false;
    folders.pluckMedia(file as FolderMedia);
    folders.updateMedia(moved as FolderMedia);
    return this.told('file');
  }

  /** Whether the server has a thing there: of a move, the answer alone may have been lost. */
  private async isIn(destination: number, file: FolderPlan | FolderMedia): Promise<boolean> {
    const { sessions = [], media = [] } = (await this.folders.readNow(destination)) ?? {};
    return [...sessions, ...media].some((one) => keyOf(one) === keyOf(file));
  }

  private told(kind: string): true {
    void this.toasts.presentSuccess(`Your ${kind} has been moved`);
    return true;
  }
}
