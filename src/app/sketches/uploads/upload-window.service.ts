import { inject, Service } from '@angular/core';
import { OverlayService } from '../../ui/modal/overlay.service';
import type { UploadFile } from './upload-file';

/** Opens the upload window, which loads when it is first needed. */
@Service()
export class UploadWindowService {
  private readonly overlays = inject(OverlayService);

  /**
   * "uploading" when files are on their way; nothing when the window was only closed. `chooseAtOnce`
   * asks for the files right away, which a browser allows only after a tap.
   */
  async open(sessionFolderId?: number, chooseAtOnce = false): Promise<'uploading' | undefined> {
    const { FileSelectorComponent } = await import('./file-selector.component');
    const { data } = await this.overlays.open<'uploading'>({
      component: FileSelectorComponent,
      componentProps: { sessionFolderId, chooseAtOnce },
      cssClass: 'file-selector',
    });
    return data;
  }

  /** For the one file that something being written takes; it is on its way when the window has closed. */
  async openForOne(): Promise<UploadFile | undefined> {
    const { FileSelectorComponent } = await import('./file-selector.component');
    const { data } = await this.overlays.open<UploadFile>({
      component: FileSelectorComponent,
      componentProps: { isForOne: true },
      cssClass: 'file-selector',
    });
    return data;
  }
}
