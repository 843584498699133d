import { inject, Service } from '@angular/core';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../folders.service';
import { changed } from '../server-change';
import { type FolderMedia, isFolder, isPlan } from '../session-folder';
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
      if (!(await changed(folders.moveSession(query)))) return false;
      folders.pluckSession(file);
      folders.updateSession(moved as typeof file);
      return this.told('session');
    }
    const query = {
      cpId: file.customPracticeId,
      sessionFolderId: destination,
      forward: 'ajax',
    };
    if (!(await changed(folders.moveMedia(query)))) return false;
    folders.pluckMedia(file as FolderMedia);
    folders.updateMedia(moved as FolderMedia);
    return this.told('file');
  }

  private told(kind: string): true {
    void this.toasts.presentSuccess(`Your ${kind} has been moved`);
    return true;
  }
}
