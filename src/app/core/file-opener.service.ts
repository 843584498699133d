import { Service } from '@angular/core';
import { documentAddress } from './http/own-addresses';
import { fileViewer, webAddress, writeAppFile } from './device/files';

/** Shows, opens and saves files of the phone app. */
@Service()
export class FileOpenerService {
  async previewFile(url: string): Promise<void> {
    if (!documentAddress(url)) return;
    await fileViewer.previewFile({ url }).then(
      () => console.log('previewed'),
      (error) => console.log('no preview', error),
    );
  }

  openFile(path: string, mimeType: string): void {
    console.log('opening', path);
    fileViewer.openFile({ path, mimeType }).catch((error) => console.log('did not open', error));
  }

  /** Turns a title into a file name of ASCII letters, digits and "-". */
  cleanName(name: string): string {
    return name.replace(/\s+/g, '-').replace(/[^A-Za-z0-9-]/g, '');
  }

  /** Writes base64 data into the app's data folder; resolves to the file's address. */
  async saveToDocs(data: string, path: string, asWebUrl = false): Promise<string> {
    const uri = await writeAppFile(data, path);
    return asWebUrl ? webAddress(uri) : uri;
  }
}
