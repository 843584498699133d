/*
 * Checks the cache service with a folder kept in memory, then the directive with a service whose
 * replies the test releases by hand. In the first part `keep` stands for a download, so its call
 * count shows whether a picture came from the folder. In the second, the order of the replies is
 * what matters.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { PICTURE_FOLDER } from '../../core/device/picture-folder';
import { ImageCacheDirective } from './image-cache.directive';
import { ImageCacheService } from './image-cache.service';

const url = 'https://media.test/a.png';

afterEach(() => vi.restoreAllMocks());

describe('on a phone', () => {
  const cached = new Map<string, string>();
  const keep = vi.fn(async (address: string) => {
    cached.set(address, `file:${address}`);
    return `file:${address}`;
  });

  beforeEach(() => {
    cached.clear();
    // Forgets the counted calls but leaves the implementation, which the next test needs.
    keep.mockClear();
    vi.spyOn(console, 'warn').mockReturnValue();
    const folder = {
      find: (address: string) => cached.get(address),
      keep,
      clear: async () => cached.clear(),
    };
    TestBed.configureTestingModule({
      providers: [{ provide: PICTURE_FOLDER, useValue: async () => folder }],
    });
  });

  it('downloads a picture once, until the cache is cleared', async () => {
    const cache = TestBed.inject(ImageCacheService);
    await cache.init();
    // Both calls start before `keep` has stored anything, so only the sharing of the running call
    // holds the count at one. The later call finds the stored address instead.
    const asked = [cache.fetchFromCache(url), cache.fetchFromCache(url)];
    expect(await Promise.all(asked)).toEqual([`file:${url}`, `file:${url}`]);
    expect(await cache.fetchFromCache(url)).toBe(`file:${url}`);
    expect(keep).toHaveBeenCalledTimes(1);
    await cache.clearCache();
    await cache.fetchFromCache(url);
    expect(keep).toHaveBeenCalledTimes(2);
  });

  it('uses the original address before the cache has started and after a failed download', async () => {
    const cache = TestBed.inject(ImageCacheService);
    expect(await cache.fetchFromCache(url)).toBe(url);
    await cache.init();
    keep.mockRejectedValueOnce(new Error('offline'));
    expect(await cache.fetchFromCache(url)).toBe(url);
    // One warning is for the call before `init`, the other for the failed download. The failure is
    // not remembered, so the next call downloads again.
    expect(console.warn).toHaveBeenCalledTimes(2);
    expect(await cache.fetchFromCache(url)).toBe(`file:${url}`);
  });
});

describe('an element', () => {
  const address = signal('');

  @Component({
    imports: [ImageCacheDirective],
    template: `<img libImageCache alt="" [imgCacheSrc]="address()" />
      <p libImageCache [imgCacheBgUrl]="address()"></p>`,
  })
  class HostComponent {
    protected readonly address = address;
  }

  it('shows the picture of the latest address, even if an earlier one loads later', async () => {
    const answers = new Map<string, (found: string) => void>();
    const fetchFromCache = (of: string) =>
      new Promise<string>((resolve) => {
        const others = answers.get(of);
        // The image and the paragraph ask for the same address, so a second request must not
        // replace the first: each new entry calls the earlier one, then its own `resolve`.
        answers.set(of, (found) => [others, resolve].forEach((answer) => answer?.(found)));
      });
    TestBed.configureTestingModule({
      providers: [{ provide: ImageCacheService, useValue: { fetchFromCache } }],
    });
    const fixture = TestBed.createComponent(HostComponent);
    const [image, box] = fixture.nativeElement.children as HTMLElement[];
    const show = async (next: string) => {
      address.set(next);
      await fixture.whenStable();
    };
    await show('/slow');
    await show("/it's.png");
    answers.get("/it's.png")?.("/it's.png");
    // Answers last although it was asked first; by now `wanted` holds the newer address, so the
    // reply is dropped.
    answers.get('/slow')?.('/slow');
    await show('/users/undefined/80.jpg');
    expect(image.getAttribute('src')).toBe("/it's.png");
    expect(box.style.backgroundImage).toBe(`url("/it's.png")`);
    await show('/assets/gfx/availableToWork.png');
    // An address under `/assets/` becomes a background even when given as `imgCacheSrc`, so `src`
    // keeps the earlier picture.
    expect(image.getAttribute('src')).toBe("/it's.png");
    expect(image.style.backgroundImage).toMatch(
      /^url\("http.*\/assets\/gfx\/availableToWork.png"\)/,
    );
  });
});
