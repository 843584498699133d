import { signal } from '@angular/core';
import { newUuid } from '../../core/uuid';
import type { IconName } from '../../ui/icon/icon-name';
import { fileKind, type KvFileType, mimeTypeOf } from './file-kinds';

/** Progress of the three steps of an upload, from 0 to 1. */
export class UploadProgress {
  readonly csTranscode = signal(0);
  readonly blobbing = signal(0);
  readonly netWorkProgress = signal(0);
}

/** A file that the user picked, with its properties and preview. */
export class PickedFile extends UploadProgress {
  readonly uuid = newUuid();
  /** On a phone, this is replaced by a smaller copy. */
  file: Blob | undefined;
  isShrunk = false;
  name = 'KestrovaUpload';
  mimeType = '';
  kvFileType: KvFileType = 'sessionEntity';
  purpose = 'unknown';
  size = 0;
  lastModified: number | undefined;
  readonly preview = signal<string | undefined>(undefined);
  readonly fallBackIcon = signal<IconName | undefined>(undefined);
  /** Path of the file's copy in the phone's storage. */
  blobUri: string | undefined;

  /** Takes either a picked file, or the address of a photo that was just taken. */
  constructor(
    picked: File | undefined,
    readonly cameraPhoto: string | undefined,
  ) {
    super();
    this.file = picked;
    this.blobbing.set(1);
    this.csTranscode.set(1);
    const isShown = !!picked && /image|video/.test(mimeTypeOf(picked));
    this.preview.set(cameraPhoto ?? (isShown ? URL.createObjectURL(picked) : undefined));
  }

  /** Reads the file's properties. Rejects if its type is unknown. */
  async getMimeType(): Promise<string> {
    if (this.cameraPhoto && !this.file) {
      const photo = await (await fetch(this.cameraPhoto)).blob();
      const name = this.cameraPhoto.slice(this.cameraPhoto.lastIndexOf('/') + 1);
      this.file = new File([photo], name, { type: photo.type });
    }
    const picked = this.file;
    // The smaller copy of a video has no name or date, so keep those of the picked file.
    if (picked instanceof File) {
      this.name = picked.name || this.name;
      this.size = picked.size;
      this.lastModified = picked.lastModified;
      this.mimeType = mimeTypeOf(picked);
    }
    if (!this.mimeType) throw new Error(`No mimeType from ${picked?.type ?? ''}`);
    Object.assign(this, fileKind(this.mimeType));
    return this.mimeType;
  }

  async getFallBackIcon(): Promise<void> {
    await this.getMimeType();
    this.fallBackIcon.set(this.kvFileType === 'sketch' ? 'far-image' : 'far-file');
  }

  /** Replaces a preview that the browser can't show by an icon. */
  async showIcon(): Promise<void> {
    this.resetPreview();
    await this.getFallBackIcon();
  }

  /** Removes the preview and frees its memory. */
  resetPreview(): void {
    const preview = this.preview();
    if (preview?.startsWith('blob:') && !this.cameraPhoto) URL.revokeObjectURL(preview);
    this.preview.set(undefined);
  }
}
