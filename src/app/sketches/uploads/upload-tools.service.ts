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

/**
 * Copies picked files to the phone's storage, because the originals may be gone before they are
 * sent.
 */
@Service()
export class UploadToolsService {
  private emptied: Promise<void> | undefined;

  dataURLtoBlob(dataUrl: string): Blob {
    const [head, data] = dataUrl.split(',');
    const bytes = Uint8Array.from(atob(data), (character) => character.charCodeAt(0));
    return new Blob([bytes], { type: /:(.*?);/.exec(head)?.[1] });
  }

  readBlob(path: string): Promise<Blob> {
    return readDeviceFile(path);
  }

  /** Copies a file under a unique name. Does nothing in a browser. */
  async writeBlob(upload: PickedFile, content = upload.file): Promise<PickedFile> {
    if (!isNativeApp()) return upload;
    if (!content) throw new Error('Write blob with no file');
    // Delete copies that are left from the last time the app was open.
    this.emptied ??= deleteTempFolder(FOLDER).catch(() => undefined);
    await this.emptied;
    const ending = /\.\w+$/.exec(upload.name)?.[0] ?? '';
    upload.blobUri = await writeTempFile(content, `${FOLDER}/${upload.uuid}${ending}`);
    return upload;
  }

  /** Resolves to nothing if no copy was deleted. */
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
