/*
 * Shows four arrow buttons around a middle picture and passes the angle of the pressed one to
 * ToolSettingsService. The pad stores no direction itself: it reads the angle back from the tool
 * in use in ToolbarService, and both the pressed state and the lit picture follow from that. With
 * no tool in use, no arrow is lit.
 */
import { Component, inject } from '@angular/core';
import { ToolSettingsService } from './tool-settings.service';
import { ToolbarService } from './toolbar.service';

/**
 * Must be declared above the component, because the template string reads it while the class is
 * being defined.
 */
const folder = 'assets/gfx/chalkBoard';

/** Buttons that turn the selected picture, or the next one placed, to one of four directions. */
@Component({
  selector: 'lib-rotate-pad',
  template: `
    @for (arrow of arrows; track arrow.angle) {
      <button
        type="button"
        [class]="arrow.name"
        [attr.aria-label]="'Point ' + arrow.name.toLowerCase()"
        [attr.aria-pressed]="toolbar.inUse()?.settings.angle === arrow.angle"
        (click)="settings.setDirection(arrow.angle)"
      >
        <img [src]="pictureOf(arrow)" [width]="arrow.width" [height]="arrow.height" alt="" />
      </button>
    }
    <img class="middle" src="${folder}/arrMid.png" width="21" height="22" alt="" />
    <span>Rotate Object</span>
  `,
  styles: `
    :host {
      display: grid;
      grid-template: repeat(3, 36px) auto / repeat(3, 36px);
      place-items: center;
      padding: var(--space-1);
      border-radius: var(--corner);
      background: rgb(255 255 255 / 88%);
      box-shadow: var(--shadow);
      pointer-events: auto;
    }

    button {
      display: grid;
      width: 100%;
      height: 100%;
      place-items: center;
      padding: 0;
    }

    .Up {
      grid-area: 1 / 2;
    }

    .Left {
      grid-area: 2 / 1;
    }

    .middle {
      grid-area: 2 / 2;
    }

    .Right {
      grid-area: 2 / 3;
    }

    .Down {
      grid-area: 3 / 2;
    }

    span {
      grid-area: 4 / 1 / auto / span 3;
      color: var(--ink);
      font-size: var(--text-xs);
      line-height: 1.6;
    }

    /* A row covers less of the pitch. */
    @media (width < 768px) or (height < 500px) {
      :host {
        grid-template: 36px auto / repeat(4, minmax(28px, 40px));
        padding-block: 0;
      }

      button[class] {
        grid-area: auto;
      }

      .middle {
        display: none;
      }

      span {
        grid-area: 2 / 1 / auto / span 4;
      }
    }
  `,
})
export class RotatePadComponent {
  protected readonly toolbar = inject(ToolbarService);
  protected readonly settings = inject(ToolSettingsService);
  /**
   * Angles grow clockwise from 0 at the right, so 90 points down and 270 up. A name is also the
   * CSS class that places the button and a part of the picture's file name, so renaming one
   * affects both. On small screens the buttons form a row in this order.
   */
  protected readonly arrows = [
    { name: 'Up', angle: 270, width: 21, height: 20 },
    { name: 'Left', angle: 180, width: 19, height: 22 },
    { name: 'Right', angle: 0, width: 21, height: 22 },
    { name: 'Down', angle: 90, width: 21, height: 19 },
  ];

  protected pictureOf({ name, angle }: { name: string; angle: number }): string {
    // Compares exactly: an angle of 90 gives arrDownOn.png and "Off" for the other three, while 45
    // or 360 lights none.
    const isLit = this.toolbar.inUse()?.settings.angle === angle;
    return `${folder}/arr${name}${isLit ? 'On' : 'Off'}.png`;
  }
}
