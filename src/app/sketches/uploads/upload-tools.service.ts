import { Service } from '@angular/core';
import { webAddress } from '../../core/device/files';
import { isNativeApp } from '../../core/device/platform';
import { deleteTempFile, readDeviceFile, writeTempFile } from '../../core/device/temp-files';
import type { UploadFile } from './upload-file';

const FOLDER = 'temp/';

/** Keeps copies of picked files on the phone: what was picked may be gone before it is sent. */
@Service()
export class UploadToolsService {
  dataURLtoBlob(dataUrl: string): Blob {
    const [head, data] = dataUrl.split(',');
    const bytes = Uint8Array.from(atob(data), (sign) => sign.charCodeAt(0));
    return new Blob([bytes], { type: /:(.*?);/.exec(head)?.[1] });
  }

  async readBlob(path: string, name: string): Promise<Blob> {
    const content = await readDeviceFile(path);
    return new File([content], name, { type: content.type });
  }

  /** In a browser the file stays where it is. */
  async writeBlob(upload: UploadFile, content: Blob | undefined, folder = FOLDER) {
    if (!isNativeApp()) return upload;
    if (!content) throw new Error('Write blob with no file');
    upload.blobUri = await writeTempFile(content, folder + upload.name);
    upload.blobSrc = webAddress(upload.blobUri);
    return upload;
  }

  /** Nothing when there was no copy to delete. */
  async rmTempBlob(upload: UploadFile, folder = FOLDER): Promise<UploadFile | undefined> {
    if (!upload.blobUri) return undefined;
    try {
      await deleteTempFile(folder + upload.name);
    } catch {
      return undefined;
    }
    upload.blobSrc = upload.blobUri = undefined;
    return upload;
  }
}
