import { signal } from '@angular/core';
import { newUuid } from '../../core/uuid';
import type { IconName } from '../../ui/icon/icon-name';
import { fileKind, type KvFileType, mimeTypeOf } from './file-kinds';

/** Three shares from 0 to 1, each shown as a bar. */
export class UploadProgress {
  readonly csTranscode = signal(0);
  readonly blobbing = signal(0);
  readonly netWorkProgress = signal(0);
}

/** A file as its owner picked it: what it is, how large, and what it looks like. */
export class PickedFile extends UploadProgress {
  readonly uuid = newUuid();
  /** Replaced by a smaller copy on a phone. */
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
  /** The path of its copy in the phone's own store. */
  blobUri: string | undefined;

  /** One of the two: a picked file, or the address of a photo that was just taken. */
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

  /** Reads the file's own properties; fails for one without a type. */
  async getMimeType(): Promise<string> {
    if (this.cameraPhoto && !this.file) {
      const photo = await (await fetch(this.cameraPhoto)).blob();
      const name = this.cameraPhoto.slice(this.cameraPhoto.lastIndexOf('/') + 1);
      this.file = new File([photo], name, { type: photo.type });
    }
    const picked = this.file;
    // The smaller copy of a film has neither name nor date: those of the picked file stay.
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

  /** What the browser can't draw gets a sign in place of its picture. */
  async showIcon(): Promise<void> {
    this.resetPreview();
    await this.getFallBackIcon();
  }

  /** Lets go of the file behind the preview. */
  resetPreview(): void {
    const preview = this.preview();
    if (preview?.startsWith('blob:') && !this.cameraPhoto) URL.revokeObjectURL(preview);
    this.preview.set(undefined);
  }
}
