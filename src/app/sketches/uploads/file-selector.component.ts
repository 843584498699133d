import {
  Component,
  effect,
  type ElementRef,
  inject,
  input,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AlertService } from '../../core/alert.service';
import { pickPhoto } from '../../core/device/camera';
import { isAndroidApp, isInstalledWebApp } from '../../core/device/platform';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { closeByKey, injectClose } from '../../ui/modal/own-overlay';
import { PendingFileRowsComponent } from './pending-file-rows.component';
import type { UploadFile } from './upload-file';
import { UploaderService } from './uploader.service';

/**
 * The upload window. The user picks files and starts the upload, which continues after the window
 * has closed.
 */
@Component({
  selector: 'app-file-selector',
  imports: [IconComponent, ModalBarComponent, PendingFileRowsComponent],
  templateUrl: './file-selector.component.html',
  styleUrl: './file-selector.component.scss',
  encapsulation: ViewEncapsulation.None, // also styles the modal around it
})
export class FileSelectorComponent {
  /** Folder for the files. Without one, the server chooses. */
  readonly sessionFolderId = input<number>();

  /** Whether to accept only one file, and return it to the caller. */
  readonly isForOne = input(false);

  private readonly alerts = inject(AlertService);
  private readonly uploader = inject(UploaderService);
  private readonly closeWith = injectClose<'uploading' | UploadFile>();
  private readonly fileInput = viewChild<ElementRef<HTMLInputElement>>('fileInput');

  protected readonly pendingFiles = this.uploader.getPendingUploads();
  protected readonly list = toSignal(this.pendingFiles);
  /** Files that were not picked in this window. */
  private readonly former = new Set(this.list());
  protected readonly showPluginButton = isInstalledWebApp() || isAndroidApp();
  protected readonly showFileDropButton = isInstalledWebApp();

  constructor() {
    closeByKey(() => this.close());
    effect(() => {
      const earlier = this.list()?.slice(0, -1);
      const replaced = earlier?.find((file) => !this.former.has(file));
      // A new choice replaces the one before.
      if (this.isForOne() && replaced) void this.uploader.rmFileFromPending(replaced);
    });
  }

  protected chooseFiles(): void {
    const input = this.fileInput()?.nativeElement;
    if (!input) {
      console.log('No file select');
      return;
    }
    // Otherwise, picking the same file again would not count as a change.
    input.value = '';
    input.click();
  }

  protected select(event: Event): void {
    void this.uploader.filesSelected(event, this.sessionFolderId());
  }

  protected drop(event: DragEvent): void {
    void this.uploader.dropHandler(event, this.sessionFolderId());
  }

  protected async photograph(): Promise<void> {
    const photo = await pickPhoto((message) => this.alerts.say(message));
    if (photo) void this.uploader.camPluginSelected(photo, this.sessionFolderId());
  }

  protected upload(): void {
    const file = this.list()?.at(-1);
    void this.uploader.uploadAllFiles();
    void this.closeWith(this.isForOne() ? file : 'uploading');
  }

  protected async close(): Promise<void> {
    const unsent = this.list()?.filter((file) => !this.uploader.isSending(file)) ?? [];
    const question = 'Remove the files that were not uploaded?';
    // The app may have the only copy of a photo.
    if (!unsent.length || (await this.alerts.confirm(question, undefined, 'Remove', 'Keep'))) {
      this.uploader.rmUnsentFromPending();
    } else if (unsent.some(({ uploadStatus }) => uploadStatus() !== 'error')) {
      // Only this window can send them. Failed files are also offered by a message.
      return;
    }
    void this.closeWith();
  }
}
