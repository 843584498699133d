import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import { fileAddress, styleValue } from '../../core/http/own-addresses';
import { ImageCacheService } from './image-cache.service';

type Attribute = 'src' | 'background';

/**
 * Shows a picture through the phone's cache: `imgCacheSrc` as an image, `imgCacheBgUrl` as a
 * background. An address that contains "undefined" is not loaded; the element keeps its picture.
 */
@Directive({ selector: '[libImageCache]' })
export class ImageCacheDirective {
  readonly imgCacheSrc = input<string | null>();
  readonly imgCacheBgUrl = input<string | null>();

  private readonly cache = inject(ImageCacheService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** The latest address for each attribute. Slower replies for earlier ones are ignored. */
  private readonly wanted: Partial<Record<Attribute, string>> = {};

  constructor() {
    effect(() => void this.show('src', this.imgCacheSrc()));
    effect(() => void this.show('background', this.imgCacheBgUrl()));
  }

  private async show(attribute: Attribute, address: string | null | undefined): Promise<void> {
    if (!address) return;
    if (address.startsWith('/assets/')) {
      // This file is part of the app, which may be in a subfolder of its host.
      this.setBackground(new URL(`.${address}`, document.baseURI).href);
      return;
    }
    if (address.includes('undefined')) return;
    // The phone would load it with the user's cookies, so it must be the address of a file.
    if (!fileAddress(address)) return;
    this.wanted[attribute] = address;
    const found = await this.cache.fetchFromCache(address);
    if (this.wanted[attribute] !== address) return;
    if (attribute === 'src') this.element.setAttribute('src', fileAddress(found));
    else this.setBackground(found);
  }

  private setBackground(address: string): void {
    this.element.style.backgroundImage = styleValue(`url(${JSON.stringify(address)})`);
  }
}
