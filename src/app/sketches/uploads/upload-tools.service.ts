import { Service } from '@angular/core';
import { isNativeApp } from '../../core/device/platform';
import {
  deleteDeviceFile,
  deleteTempFolder,
  readDeviceFile,
  writeTempFile,
} from '../../core/device/temp-files';
import type { PickedFile } from './picked-file';

const FOLDER = 'temp';

/** Keeps copies of picked files on the phone: what was picked may be gone before it is sent. */
@Service()
export class UploadToolsService {
  private emptied: Promise<void> | undefined;

  dataURLtoBlob(dataUrl: string): Blob {
    const [head, data] = dataUrl.split(',');
    const bytes = Uint8Array.from(atob(data), (sign) => sign.charCodeAt(0));
    return new Blob([bytes], { type: /:(.*?);/.exec(head)?.[1] });
  }

  readBlob(path: string): Promise<Blob> {
    return readDeviceFile(path);
  }

  /** Gives a file its own copy, whose name no other has. In a browser it stays where it is. */
  async writeBlob(upload: PickedFile, content = upload.file): Promise<PickedFile> {
    if (!isNativeApp()) return upload;
    if (!content) throw new Error('Write blob with no file');
    // What the app had no time to delete before it was closed.
    this.emptied ??= deleteTempFolder(FOLDER).catch(() => undefined);
    await this.emptied;
    const ending = /\.\w+$/.exec(upload.name)?.[0] ?? '';
    upload.blobUri = await writeTempFile(content, `${FOLDER}/${upload.uuid}${ending}`);
    return upload;
  }

  /** Nothing when there was no copy to delete. */
  async rmTempBlob(upload: PickedFile): Promise<PickedFile | undefined> {
    if (!upload.blobUri) return undefined;
    try {
      await deleteDeviceFile(upload.blobUri);
    } catch {
      return undefined;
    }
    upload.blobUri = undefined;
    return upload;
  }
}
