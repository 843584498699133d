import { inject, Service } from '@angular/core';
import { MakeOnce } from '../../core/http/make-once';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../folders.service';
import type { SessionFolder } from '../session-folder';
import type { FolderWords } from './folder-form.component';

/** Makes folders, each of them once, and shows them wherever their parent is open. */
@Service()
export class FolderMaker {
  private readonly folders = inject(FoldersService);
  private readonly toasts = inject(ToastService);
  private readonly once = new MakeOnce<SessionFolder>('sessionFolderId');

  /** False when there is no such folder, as far as is known. */
  async add({ name, description }: FolderWords, parent: number | undefined): Promise<boolean> {
    const isIt = ({ folderName }: SessionFolder) => folderName === name.trim();
    const news = this.folders.sinceNow(parent);
    const folder = await this.once.make({
      name: JSON.stringify([parent, name, description]),
      make: () => this.folders.addNewFolder({ fn: name, psfId: parent, description }),
      find: async () => (await news()).folders?.find(isIt),
    });
    if (!folder) return false;
    void this.toasts.presentSuccess('Your new folder has been created!');
    this.folders.updateFolderInList(folder);
    return true;
  }
}
