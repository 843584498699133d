import { Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { awaitPortrait } from '../late-portrait';
import { isAvailableForWork, type ShownPerson } from '../portrait';
import { PortraitService } from '../portrait.service';

/** A person's round portrait, as wide as its place. The element's content is drawn over it. */
@Component({
  selector: 'app-profile-thumb',
  template: `
    <img class="portrait" [src]="userImageSrc()" alt="" (error)="loadOther()" />
    <ng-content />
    @if (availableForWork()) {
      <img class="frame" src="./assets/gfx/availableToWork.png" alt="Available for work" />
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      width: 45px;
      flex: none;
    }

    .portrait {
      display: block;
      width: 100%;
      aspect-ratio: 1;
      border-radius: var(--portrait-corner, 50%);
      background: var(--shape-light);
      object-fit: cover;
    }

    .frame {
      position: absolute;
      z-index: 1;
      top: 2px;
      left: 2px;
      width: calc(100% - 4px);
      aspect-ratio: 1;
    }
  `,
})
export class ProfileThumbComponent {
  readonly user = input<ShownPerson | null>();
  /** Width in px of the stored portrait to use: 80, 120 or 360. */
  readonly imageSize = input(80);
  /**
   * Has no effect, because the status in the person's record is used; kept for callers that set it.
   */
  readonly profileStatus = input<unknown>();

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly portraits = inject(PortraitService);
  protected readonly userImageSrc = linkedSignal(() =>
    this.portraits.addressOf(this.user() ?? undefined, { size: this.imageSize() }),
  );
  protected readonly availableForWork = computed(() =>
    isAvailableForWork(this.user() ?? undefined),
  );

  protected loadOther(): void {
    void awaitPortrait(this.userImageSrc, this.user, this.host);
  }
}
