import { inject, Service } from '@angular/core';
import { type Observable, of } from 'rxjs';
import { PICTURE_FOLDER, type PictureFolder } from '../../core/device/picture-folder';
import { shareRunningCall } from '../../core/share-running-call';

export interface ImageCacheOptions {
  /** Sent with every download. */
  headers?: Record<string, string>;
  debug?: boolean;
  /** Keeps the pictures when the app is closed, in a folder that the phone doesn't clear. */
  usePersistentCache?: boolean;
}

/**
 * Stores the pictures of lists on the phone. Browsers have a cache of their own, so they get the
 * original address.
 */
@Service()
export class ImageCacheService {
  private readonly openFolder = inject(PICTURE_FOLDER);
  private folder: Promise<PictureFolder> | undefined;
  private debug = false;
  /** Loads a picture once, even if several thumbnails show it. */
  private readonly find = shareRunningCall(
    (url: string) => this.findOrKeep(url),
    (url) => url,
  );

  async init(options: ImageCacheOptions = {}): Promise<void> {
    if (!this.openFolder) return;
    this.debug = !!options.debug;
    this.folder = this.openFolder(options.usePersistentCache ?? true, options.headers);
    await this.folder.catch((error) => console.warn('image cache', error));
  }

  getCanUse(): Observable<boolean> {
    return of(!!this.openFolder);
  }

  /** Returns the address from which to show a picture; never rejects. */
  async fetchFromCache(url: string): Promise<string> {
    if (!this.openFolder) return url;
    try {
      return await this.find(url);
    } catch (error) {
      console.warn('fetchFromCache', error);
      return url;
    }
  }

  async clearCache(): Promise<void> {
    await (await this.folder)?.clear();
  }

  private async findOrKeep(url: string): Promise<string> {
    if (!this.folder) throw new Error('The image cache is not initialised: call init first.');
    const folder = await this.folder;
    const known = folder.find(url);
    if (known) return known;
    if (this.debug) console.log('image cache keeps', url);
    return folder.keep(url);
  }
}
