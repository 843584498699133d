import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { UploadFile } from './upload-file';

/** Opens the upload window. Its code is loaded when it is first opened. */
@Service()
export class UploadWindowService {
  private readonly overlays = inject(OverlayService);

  /**
   * Resolves with "uploading" if files are being sent, and with nothing if the window was only
   * closed.
   */
  async open(sessionFolderId?: number): Promise<'uploading' | undefined> {
    const { FileSelectorComponent } = await import('./file-selector.component');
    const { data } = await this.overlays.open<'uploading'>({
      component: FileSelectorComponent,
      componentProps: { sessionFolderId },
      cssClass: 'file-selector',
      backdropDismiss: false,
    });
    return data;
  }

  /**
   * Lets the user pick one file for a question or an answer. Its upload has begun when the window
   * closes.
   */
  async openForOne(): Promise<UploadFile | undefined> {
    const { FileSelectorComponent } = await import('./file-selector.component');
    const { data } = await this.overlays.open<UploadFile>({
      component: FileSelectorComponent,
      componentProps: { isForOne: true },
      cssClass: 'file-selector',
      backdropDismiss: false,
    });
    return data;
  }
}
