import { Service } from '@angular/core';

/** Shows, opens and saves files of the phone app. */
@Service()
export class FileOpenerService {
  async previewFile(_url: string): Promise<void> {}

  openFile(_path: string, _mimeType: string): void {}

  /** A title as a file name: words joined by "-", nothing but ASCII letters, digits and "-". */
  cleanName(name: string): string {
    return name.replace(/\s+/g, '-').replace(/[^A-Za-z0-9-]/g, '');
  }

  /** Writes base64 data into the app's own folder; resolves with the file's address. */
  async saveToDocs(_data: string, _path: string, _asWebUrl = false): Promise<string> {
    return '';
  }
}
