import { Component, input, linkedSignal, output, signal } from '@angular/core';
import { fileAddress } from '../../core/http/own-addresses';
import { pictureBack } from '../../core/late-part';
import type { IconName } from '../icon/icon-name';
import { IconComponent } from '../icon/icon.component';
import { ImageCacheDirective } from '../img_cache/image-cache.directive';
import { PICTURE_SHAPE } from './picture-shapes';

/**
 * A picture of a list: it fills its box, loads when it comes into view, and until then, or when
 * there is none, a quiet icon keeps its place.
 */
@Component({
  selector: 'app-picture',
  imports: [IconComponent, ImageCacheDirective],
  template: `
    @if (state() !== 'shown') {
      <app-icon [name]="icon()" />
    }
    @if (state() === 'shown' && ground(); as ground) {
      <img class="ground" alt="" [class.blurred]="ground.isUpright" [src]="ground.address" />
    }
    @if (address(); as address) {
      <img
        #picture
        libImageCache
        [imgCacheSrc]="address"
        loading="lazy"
        alt=""
        [hidden]="state() === 'failed'"
        (load)="show(picture)"
        (error)="fail(picture, address)"
      />
    }
  `,
  host: { '[class.shown]': "state() === 'shown'" },
  styles: `
    :host {
      position: relative;
      display: flex;
      width: 100%;
      height: 100%;
      align-items: center;
      justify-content: center;
      overflow: hidden;
      background: var(--shape-light);
    }

    :host(.shown) {
      background: var(--picture-ground, var(--shape-light));
    }

    app-icon {
      width: min(40px, 50%);
      height: auto;
      color: var(--shape);
    }

    img {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      object-fit: var(--picture-fit, cover);
      object-position: var(--picture-place, center);
    }

    /*
     * Continues a picture that is shown whole out to the edges of its box: so much enlarged that only
     * the colour of its left edge is seen. A photo's edge has many colours, and most upright ones are photos.
     */
    .ground {
      object-fit: cover;
      object-position: left;
      scale: 100;
      /* Beside a pitch that lies, its goal stands in the middle. */
      transform-origin: 1% 25%;
    }

    /* Its left edge with all its colours, drawn out over the whole box. */
    .blurred {
      filter: blur(8px);
      object-fit: contain;
      scale: 40 1.1;
      transform-origin: 3% 50%;
    }
  `,
})
export class PictureComponent {
  readonly address = input<string>();
  readonly icon = input<IconName>('fas-drills');
  /** The address that did not load. */
  readonly failed = output<string>();

  protected readonly state = linkedSignal<string | undefined, 'waiting' | 'shown' | 'failed'>({
    source: this.address,
    computation: () => 'waiting',
  });

  /** The picture once more, where it leaves a part of its box free that has no colour of its own. */
  protected readonly ground = signal<{ address: string; isUpright: boolean } | undefined>(
    undefined,
  );

  protected show(picture: HTMLImageElement): void {
    const { clientHeight, clientWidth, currentSrc, naturalHeight, naturalWidth } = picture;
    // What isn't laid out yet will have the usual box.
    const box = clientWidth / clientHeight || PICTURE_SHAPE;
    const shape = naturalWidth / naturalHeight;
    const style = getComputedStyle(picture);
    const leavesRoom = style.objectFit === 'contain' && Math.abs(shape / box - 1) > 0.01;
    const needsGround = leavesRoom && !style.getPropertyValue('--picture-ground');
    this.ground.set(needsGround ? { address: currentSrc, isUpright: shape < 1 } : undefined);
    this.state.set('shown');
  }

  protected async fail(picture: HTMLImageElement, address: string): Promise<void> {
    this.state.set('failed');
    // Without a line nothing is wrong with the picture itself.
    if (navigator.onLine) this.failed.emit(address);
    const isWanted = () => picture.isConnected && this.address() === address;
    if (await pictureBack(picture.src, isWanted)) picture.src = fileAddress(picture.src);
  }
}
