import { Component, computed, input, output, viewChild } from '@angular/core';
import type { IDrill } from '../../../core/records/drill';
import type { ItemPlace } from '../../../item/item-layout';
import { DrillThumbComponent } from '../../../ui/cards/drill-thumb.component';
import { uprightShape } from '../../../ui/cards/picture-shapes';
import { TryAgainDirective } from '../../../ui/directives/try-again.directive';
import { IconComponent } from '../../../ui/icon/icon.component';
import { DisplayPracticeComponent } from '../../../viewer/player/display-practice.component';

/**
 * Shows a drill's picture, video or animation at the top of its page. On a phone, a portrait drill
 * is small until the user enlarges it; on a wide page, it stands beside the texts.
 */
@Component({
  selector: 'app-drill-stage',
  imports: [DisplayPracticeComponent, DrillThumbComponent, IconComponent, TryAgainDirective],
  host: { '[class]': 'place()', '[style.--picture-shape]': 'shape()' },
  template: `
    @let it = drill();
    @if ((place() === 'holder' || isSmall()) && it.oldPracticeCode) {
      <app-drill-thumb class="backdrop" [drill]="it" [asBackground]="true" />
    }
    <div class="holder" [class.narrow]="isSideLayout()" [class.small]="isSmall()">
      @if (!render() || !it.oldPracticeCode) {
        <app-drill-thumb [drill]="it" />
      } @else if (place() === 'holder') {
        <app-display-practice [drill]="it" [inDrills]="true" />
      } @else {
        <app-display-practice [drill]="it" [inPortrait]="place() === 'besideTexts'" />
      }
    </div>
    <!-- Neighbouring slides show no loading message, because they load only when the user opens
         them. -->
    @if (place() !== 'full' && render() && !ready()) {
      <div class="veil">
        @if (hasFailed()) {
          <button type="button" class="again" (click)="retry.emit()" tryAgain>Try again</button>
        } @else {
          <span class="loading" role="status">LOADING</span>
        }
      </div>
    }
    @if (place() === 'preview' || place() === 'full') {
      <button
        type="button"
        class="size"
        [attr.aria-label]="place() === 'preview' ? 'Show all of it' : 'Show less of it'"
        (click)="resized.emit()"
      >
        <app-icon [name]="place() === 'preview' ? 'fas-chevron-down' : 'fas-chevron-up'" />
      </button>
    }
  `,
  styleUrls: ['../../../item/item-stage.scss', './drill-stage.component.scss'],
})
export class DrillStageComponent {
  readonly drill = input.required<IDrill>();
  readonly place = input.required<ItemPlace>();
  readonly render = input(false);
  readonly isSideLayout = input(false);
  /** The complete drill has been loaded. */
  readonly ready = input(false);
  /** Loading has failed, and the user can try again. */
  readonly hasFailed = input(false);
  readonly resized = output<void>();
  readonly retry = output<void>();

  private readonly player = viewChild(DisplayPracticeComponent);
  protected readonly shape = computed(() =>
    this.place() === 'full' || this.place() === 'besideTexts' ? uprightShape(this.drill()) : null,
  );
  /** A still is shown small but whole; videos show only their middle part. */
  protected readonly isSmall = computed(
    () => this.place() === 'preview' && (this.player()?.mode() ?? 'still') === 'still',
  );
}
