import { inject, Service } from '@angular/core';
import { PostOnceService } from '../../account/post-once.service';
import { recordWith } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../folders.service';
import type { SessionFolder } from '../session-folder';
import type { FolderTexts } from './folder-form.component';

/** Creates folders, without duplicates after a retry, and adds them to open lists. */
@Service()
export class FolderMaker {
  private readonly folders = inject(FoldersService);
  private readonly toasts = inject(ToastService);
  private readonly once = inject(PostOnceService);

  /** Rejects unless the server has created the folder. */
  async add({ name, description }: FolderTexts, parent: number | undefined): Promise<void> {
    const id = Number(parent);
    const folder = await this.once.post({
      draftKey: `folder ${id} ${name}`,
      known: (this.folders.known(id).folders ?? []).map((one) => one.sessionFolderId),
      request: this.folders.addNewFolder({ fn: name, psfId: parent, description }),
      read: recordWith<SessionFolder>('sessionFolderId'),
      find: async (newest) => {
        const { folders = [] } = await this.folders.readNow(id);
        const isMatch = (one: SessionFolder) => one.folderName === name.trim();
        return folders.find((one) => one.sessionFolderId > newest && isMatch(one));
      },
    });
    void this.toasts.presentSuccess('Your new folder has been created!');
    this.folders.updateFolderInList(folder);
  }
}
