import { inject, Service } from '@angular/core';
import { fileViewer, webAddress, writeAppFile } from './device/files';
import { documentAddress } from './http/own-addresses';
import { ToastService } from './toast.service';

/** Shows, opens and saves files of the phone app. */
@Service()
export class FileOpenerService {
  private readonly toasts = inject(ToastService);

  async previewFile(url: string): Promise<void> {
    if (documentAddress(url)) await this.notify(fileViewer.openDocumentFromUrl({ url }));
  }

  openFile(path: string): void {
    void this.notify(fileViewer.openDocumentFromLocalPath({ path }));
  }

  /** Tells the user if a file does not open, for example because no app can show it. */
  private async notify(opening: Promise<void>): Promise<void> {
    try {
      await opening;
    } catch (error) {
      console.log('did not open', error);
      await this.toasts.presentToast('This file could not be opened.');
    }
  }

  /** Turns a title into a file name of letters, digits and "-". */
  cleanName(name: string): string {
    return name.replace(/\s+/g, '-').replace(/[^\p{L}\p{M}\p{N}-]/gu, '');
  }

  /** Writes base64 data into the app's data folder; resolves to the file's address. */
  async saveToDocs(data: string, path: string, asWebUrl = false): Promise<string> {
    const uri = await writeAppFile(data, path);
    return asWebUrl ? webAddress(uri) : uri;
  }
}
