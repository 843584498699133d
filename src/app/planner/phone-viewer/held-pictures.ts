import { effect, inject, type Signal } from '@angular/core';
import { fileAddress } from '../../core/http/own-addresses';
import { SETTINGS } from '../../core/settings';
import { ThumbnailService } from '../../core/thumbnail.service';
import { ImageCacheService } from '../../ui/img_cache/image-cache.service';
import { sketchPicture } from '../../ui/sketch-picture';
import type { Diagram, PhonePages } from './session-slides';

/**
 * Loads the pictures of all slides and keeps them until the plan is closed, because the network may
 * fail beside the pitch. Slides that are far from the shown one don't load their own yet.
 */
export function holdPictures(pages: Signal<PhonePages | undefined>): void {
  const cache = inject(ImageCacheService);
  const settings = inject(SETTINGS);
  const thumbnails = inject(ThumbnailService);
  const addressOf = ({ drill, item, video }: Diagram) => {
    if (drill) return thumbnails.buildImageUrl(drill);
    if (item) return sketchPicture(item, settings);
    return video && `${settings.videoStills}/vi/${video}/0.jpg`;
  };
  effect((onCleanup) => {
    const diagrams = (pages()?.slides ?? []).flatMap(({ main, notes }) => [
      ...(main ? [main] : []),
      ...notes.flatMap((note) => note.diagrams),
    ]);
    const pictures = diagrams.map((diagram) => {
      const picture = new Image();
      picture.fetchPriority = 'low';
      const address = fileAddress(addressOf(diagram) ?? '');
      if (address)
        void cache.fetchFromCache(address).then((found) => (picture.src = fileAddress(found)));
      return picture;
    });
    // The browser keeps the pictures as long as this function refers to them.
    onCleanup(() => pictures.forEach((picture) => picture.removeAttribute('src')));
  });
}
