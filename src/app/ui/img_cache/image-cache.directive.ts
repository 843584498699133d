import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import { fileAddress, styleValue } from '../../core/http/own-addresses';
import { ImageCacheService } from './image-cache.service';

type Place = 'src' | 'background';

/**
 * Shows a picture through the phone's cache: `imgCacheSrc` on an image, `imgCacheBgUrl` behind any
 * box. An address built from a missing field is never loaded; the element keeps what it had.
 */
@Directive({ selector: '[libImageCache]' })
export class ImageCacheDirective {
  readonly imgCacheSrc = input<string | null>();
  readonly imgCacheBgUrl = input<string | null>();

  private readonly cache = inject(ImageCacheService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** The last address asked for in each place: a slower answer to an earlier one comes too late. */
  private readonly wanted: Partial<Record<Place, string>> = {};

  constructor() {
    effect(() => void this.show('src', this.imgCacheSrc()));
    effect(() => void this.show('background', this.imgCacheBgUrl()));
  }

  private async show(place: Place, address: string | null | undefined): Promise<void> {
    if (!address) return;
    if (address.startsWith('/assets/')) {
      // Shipped with the app, which may lie below a path of its host.
      this.setBackground(new URL(`.${address}`, document.baseURI).href);
      return;
    }
    if (address.includes('undefined')) return;
    // A phone fetches it by itself, with the reader's cookies.
    if (!fileAddress(address)) return;
    this.wanted[place] = address;
    const found = await this.cache.fetchFromCache(address);
    if (this.wanted[place] !== address) return;
    if (place === 'src') this.element.setAttribute('src', fileAddress(found));
    else this.setBackground(found);
  }

  private setBackground(address: string): void {
    this.element.style.backgroundImage = styleValue(`url(${JSON.stringify(address)})`);
  }
}
