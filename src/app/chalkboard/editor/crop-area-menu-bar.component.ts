/*
 * Offers the shapes that the export area can take, each as a button with a small outline. The
 * parent passes in the zones and the selected one; a click sends the aspect ratio back and marks
 * the button at once. A tip stays visible until the user first presses on the canvas.
 */
import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IconComponent } from '../../ui/icon/icon.component';
import type { CropZone } from '../board/crop-area';
import { ChalkCanvasService } from './chalk-canvas.service';
import { TipBubbleComponent } from './tip-bubble.component';

/** Replaces the toolbar while the export area is edited. */
@Component({
  selector: 'lib-crop-area-menu-bar',
  imports: [IconComponent, TipBubbleComponent],
  template: `
    <lib-tip-bubble [tip]="toolTip()" />
    <span class="name">Crop area</span>
    @for (zone of previewZones(); track $index) {
      <button
        type="button"
        [attr.aria-label]="nameOf(zone)"
        [attr.aria-pressed]="zone.aspectRatio === shownZone()?.aspectRatio"
        (click)="setZone(zone.aspectRatio)"
      >
        <span class="zone" [style.height.px]="zone.drawHeight"></span>
      </button>
    }
    <button type="button" class="close" aria-label="Close" (click)="closeCrop.emit(true)">
      <app-icon name="fal-times-circle" />
    </button>
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      align-items: center;
      gap: var(--space-2);
      min-height: 64px;
      padding: 0 var(--space-4) env(safe-area-inset-bottom);
      background: var(--card);
    }

    .name {
      margin-inline-end: var(--space-2);
      font-size: var(--text-s);
      font-weight: 700;
      text-transform: uppercase;
    }

    button {
      display: grid;
      min-width: var(--target);
      min-height: var(--target);
      place-items: center;
      border-radius: var(--corner);

      &[aria-pressed='true'] {
        background: var(--brand-soft);
        box-shadow: inset 0 0 0 2px var(--brand);
      }
    }

    .zone {
      width: 20px;
      border: 1px solid var(--ink);
    }

    .close {
      margin-inline-start: auto;
      font-size: 26px;
    }
  `,
})
export class CropAreaMenuBarComponent {
  /**
   * Zones are told apart by `aspectRatio` alone, both for marking a button and for finding the
   * chosen zone, so each ratio should occur once. It must not be zero, because the outline's
   * height is divided by it.
   */
  readonly cropZones = input.required<readonly CropZone[]>();
  readonly selectedCropZone = input<CropZone>();
  /** Emits the aspect ratio of the chosen zone. */
  readonly changeZone = output<number>();
  readonly closeCrop = output<true>();

  /**
   * Follows the parent's selection, but can also be set here after a click. A new value from the
   * parent replaces the local one. While it is undefined, no button is marked.
   */
  protected readonly shownZone = linkedSignal(() => this.selectedCropZone());
  /**
   * The outline is 20px wide, as `.zone` in the styles says, so both numbers must change together.
   * A ratio of 1 gives a height of 20px, and 1.5 gives 13.3, rounded up to 14px.
   */
  protected readonly previewZones = computed(() =>
    this.cropZones().map((zone) => ({ ...zone, drawHeight: Math.ceil(20 / zone.aspectRatio) })),
  );
  protected readonly toolTip = signal(
    'Choose the size you wish to crop and save/exit in the top right.',
  );

  constructor() {
    // `takeUntilDestroyed()` without an argument needs an injection context, so this has to stay
    // in the constructor. Empty values of the subject are skipped and leave the tip in place.
    inject(ChalkCanvasService)
      .mouseDownSubject.pipe(takeUntilDestroyed())
      .subscribe((press) => press && this.toolTip.set(''));
  }

  protected setZone(aspectRatio: number): void {
    this.changeZone.emit(aspectRatio);
    this.shownZone.set(this.cropZones().find((zone) => zone.aspectRatio === aspectRatio));
  }

  /**
   * The button contains only a drawn outline, so this is its name for screen readers. For example,
   * 1.5 is "Wide" and 0.7 is "High".
   */
  protected nameOf({ aspectRatio }: CropZone): string {
    if (aspectRatio === 1) return 'Square';
    return aspectRatio > 1 ? 'Wide' : 'High';
  }
}
