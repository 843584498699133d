import { Component, input, linkedSignal, output, signal } from '@angular/core';
import { fileAddress } from '../../core/http/own-addresses';
import { pictureBack } from '../../core/load-when-wanted';
import type { IconName } from '../icon/icon-name';
import { IconComponent } from '../icon/icon.component';
import { ImageCacheDirective } from '../img_cache/image-cache.directive';
import { PICTURE_SHAPE } from './picture-shapes';

/**
 * A picture in a list. It fills its box and loads when it comes into view; until then, or if there
 * is none, an icon is shown.
 */
@Component({
  selector: 'app-picture',
  imports: [IconComponent, ImageCacheDirective],
  template: `
    @if (state() !== 'shown') {
      <app-icon [name]="icon()" />
    }
    @if (state() === 'shown' && ground(); as address) {
      <img alt="" class="ground" [src]="address" />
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

    /* Until the picture has loaded, the browser shows the one before. */
    :host(:not(.shown)) img {
      opacity: 0;
    }

    /* Fills the rest of the box beside a picture that is shown whole. */
    .ground {
      filter: blur(8px);
      object-fit: cover;
      scale: 1.2;
    }
  `,
})
export class PictureComponent {
  readonly address = input<string>();
  readonly icon = input<IconName>('fas-drills');
  /** Emits the address of a picture that did not load. */
  readonly failed = output<string>();

  protected readonly state = linkedSignal<string | undefined, 'waiting' | 'shown' | 'failed'>({
    source: this.address,
    computation: () => 'waiting',
  });

  /**
   * Address of the blurred copy that fills the rest of the box. Not needed if the picture fills the
   * box, or if the box has a colour of its own.
   */
  protected readonly ground = signal<string | undefined>(undefined);

  protected show(picture: HTMLImageElement): void {
    const { clientHeight, clientWidth, currentSrc, naturalHeight, naturalWidth } = picture;
    // Before the first layout, assume a box of the usual shape.
    const box = clientWidth / clientHeight || PICTURE_SHAPE;
    const shape = naturalWidth / naturalHeight;
    const style = getComputedStyle(picture);
    const leavesRoom = style.objectFit === 'contain' && Math.abs(shape / box - 1) > 0.01;
    const needsGround = leavesRoom && !style.getPropertyValue('--picture-ground');
    this.ground.set(needsGround ? currentSrc : undefined);
    this.state.set('shown');
  }

  protected async fail(picture: HTMLImageElement, address: string): Promise<void> {
    this.state.set('failed');
    // A failure while offline says nothing about the picture.
    if (navigator.onLine) this.failed.emit(address);
    const isWanted = () => picture.isConnected && this.address() === address;
    if (await pictureBack(picture.src, isWanted)) picture.src = fileAddress(picture.src);
  }
}
