import { Component, computed, ElementRef, inject, input, signal, viewChild } from '@angular/core';
import { focusedField } from '../../core/focus/in-use';
import { notSaved } from '../../core/http/send-and-confirm';
import { ToastService } from '../../core/toast.service';
import { injectErrorMessage } from '../../ui/error-message';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { FoldersService } from '../folders.service';
import type { SessionFolder } from '../session-folder';
import { FolderFormComponent, type FolderTexts } from './folder-form.component';
import { FolderMaker } from './folder-maker.service';

/** Result of the dialog; undefined if the user cancelled. */
export type AddFolderResult = { newFolderAdded: true } | ({ folderUpdated: true } & FolderTexts);

/** The dialog that creates or renames a folder. */
@Component({
  selector: 'app-add-folder',
  imports: [FolderFormComponent, ModalBarComponent],
  template: `
    <app-modal-bar [heading]="update() ? 'Edit Folder' : 'New Folder'" (closed)="close()" />
    <app-folder-form
      [button]="update() ? 'UPDATE' : 'CREATE'"
      [texts]="texts()"
      [busy]="busy()"
      [problem]="problem()"
      (sent)="save($event)"
    />
  `,
  styles: `
    app-folder-form {
      display: block;
      padding: var(--space-4);
    }

    ::ng-deep ion-modal.folder-dialog {
      --width: min(400px, 94%);
      --height: auto;
      --border-radius: var(--corner);
      --background: var(--card);
    }
  `,
})
export class AddFolderComponent {
  /** Id of the folder in which to create the new one. */
  readonly psfId = input<number>();
  readonly update = input(false);
  /** The folder to rename. */
  readonly folder = input<SessionFolder>();

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly folders = inject(FoldersService);
  private readonly maker = inject(FolderMaker);
  private readonly toasts = inject(ToastService);

  protected readonly busy = signal(false);
  protected readonly problem = injectErrorMessage();
  protected readonly texts = computed(() => {
    const folder = this.update() ? this.folder() : undefined;
    return folder && { name: folder.folderName, description: folder.description ?? '' };
  });

  protected readonly close = injectClose<AddFolderResult>();
  private readonly form = viewChild.required(FolderFormComponent);

  ionViewDidEnter(): void {
    // The user may already have pressed another field while the dialog opened.
    if (!this.host.contains(focusedField() ?? null)) this.form().focus();
  }

  protected async save(texts: FolderTexts): Promise<void> {
    this.busy.set(true);
    this.problem.show('');
    try {
      await (this.update() ? this.updateFolder(texts) : this.addFolder(texts));
    } catch (error) {
      this.problem.show(notSaved(error, 'folder'));
    } finally {
      this.busy.set(false);
    }
  }

  private async addFolder(texts: FolderTexts): Promise<void> {
    await this.maker.add(texts, this.psfId());
    void this.close({ newFolderAdded: true });
  }

  private async updateFolder({ name, description }: FolderTexts): Promise<void> {
    const before = this.texts();
    const updated = await this.folders.updateFolder(this.folder()!, {
      ...(name !== before?.name && { folderName: name }),
      ...(description !== before?.description && { description }),
    });
    void this.toasts.presentSuccess('Your new folder has been updated!');
    this.folders.updateFolderInList(updated);
    void this.close({ folderUpdated: true, name, description });
  }
}
