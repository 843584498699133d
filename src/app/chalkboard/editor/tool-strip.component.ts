/*
 * Shows the given tools as a row of picture buttons and reports the one that is clicked. Up to
 * eight tools make one plain row; more are split over a carousel with two pages and arrow buttons.
 * The page signal links the two: the carousel writes it when it slides, and the arrows read it to
 * disable themselves at either end.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { CarouselComponent } from '../../ui/carousel/carousel.component';
import { IconComponent } from '../../ui/icon/icon.component';
import type { ChalkTool } from '../catalogue/chalk-tool';
import { LatePictureDirective } from './late-picture.directive';

/** Number of tools on the first page. */
const PAGE = 8;

/** The tools of the open group, on two pages if there are many. */
@Component({
  selector: 'lib-tool-strip',
  imports: [LatePictureDirective, CarouselComponent, IconComponent, NgTemplateOutlet],
  template: `
    <ng-template #row let-tools>
      <div class="row" [class.narrow]="tools.length > 6">
        @for (tool of tools; track tool.id) {
          <button type="button" (click)="pick($event, tool)">
            <img [libLatePicture]="'./' + tool.icon" [alt]="tool.title" />
          </button>
        }
      </div>
    </ng-template>
    @if (pages().length === 1) {
      <ng-container *ngTemplateOutlet="row; context: { $implicit: pages()[0] }" />
    } @else {
      <button
        type="button"
        class="bare-button turn"
        aria-label="Previous tools"
        [disabled]="page() === 0"
        (click)="carousel.slideTo(0)"
      >
        <app-icon name="fas-chevron-left" />
      </button>
      <app-carousel
        #carousel
        pagination="bullets"
        [items]="pages()"
        (slideChange)="page.set($event.index)"
      >
        <ng-template let-tools>
          <ng-container *ngTemplateOutlet="row; context: { $implicit: tools }" />
        </ng-template>
      </app-carousel>
      <button
        type="button"
        class="bare-button turn"
        aria-label="Next tools"
        [disabled]="page() === 1"
        (click)="carousel.slideTo(1)"
      >
        <app-icon name="fas-chevron-right" />
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      width: 100%;
      align-items: center;
    }

    app-carousel {
      flex: 1;
      height: 76px;
      min-width: 0;
    }

    .row {
      display: flex;
      width: 100%;
    }

    .row button {
      display: grid;
      width: 56px;
      height: 48px;
      place-items: center;
      padding: 0;
    }

    .row.narrow button {
      width: 12.5%;
      max-width: 48px;
    }

    img {
      max-width: 30px;
      max-height: 30px;
    }

    /* As high as the row of tools; the dots below it belong to the carousel. */
    .turn {
      height: 48px;
      align-self: flex-start;

      @media (width < 768px) {
        display: none;
      }
    }

    /* Below a heading in the middle. */
    @media (width >= 768px) {
      .row {
        justify-content: center;
      }
    }
  `,
})
export class ToolStripComponent {
  readonly tools = input.required<readonly ChalkTool[]>();
  readonly choose = output<ChalkTool>();
  /**
   * Goes back to the first page whenever another list of tools arrives. The list is read only to
   * depend on it: an array is truthy even when empty, so the result is 0 each time.
   */
  protected readonly page = linkedSignal(() => this.tools() && 0);
  protected readonly pages = computed(() => {
    const tools = this.tools();
    // Eight tools still fit on one page; eleven give pages of 8 and 3. The second page takes all
    // the rest, so 20 tools give 8 and 12. The arrows count on this, since they know only pages 0
    // and 1.
    return tools.length > PAGE ? [tools.slice(0, PAGE), tools.slice(PAGE)] : [tools];
  });

  protected pick(event: Event, tool: ChalkTool): void {
    // Keeps the click from reaching handlers on the elements around the strip, so a pick counts
    // only as a pick.
    event.stopImmediatePropagation();
    this.choose.emit(tool);
  }
}
