import { Component, computed, input, output, viewChild } from '@angular/core';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { uprightShape } from '../../ui/cards/picture-shapes';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { filmId } from '../../ui/sketch-picture';
import { DisplayPracticeComponent } from '../../viewer/player/display-practice.component';
import type { Sketch } from '../sketch';
import type { ItemPlace } from '../../item/item-layout';

/**
 * The item itself, the largest thing on its page, with what its owner does to it. An upright one on a
 * phone is small until the reader asks for its full size.
 */
@Component({
  selector: 'app-sketch-stage',
  imports: [
    CommunityProfileComponent,
    DisplayPracticeComponent,
    IconComponent,
    LuxonPipe,
    SketchThumbComponent,
  ],
  host: {
    '[class]': 'place()',
    '[class.side]': 'isSideLayout()',
    '[style.--picture-shape]': 'shape()',
  },
  templateUrl: './sketch-stage.component.html',
  styleUrls: ['../../item/item-stage.scss', './sketch-stage.component.scss'],
})
export class SketchStageComponent {
  readonly sketch = input.required<Sketch>();
  readonly place = input.required<ItemPlace>();
  /** Plays the item; otherwise its picture stands for it. */
  readonly render = input(false);
  readonly isOwner = input(false);
  /** The author stands beside the picture. */
  readonly isSideLayout = input(false);
  readonly resized = output<void>();
  readonly editSketch = output<Event>();
  readonly editAnimation = output<Event>();
  readonly explain = output<void>();

  private readonly player = viewChild(DisplayPracticeComponent);
  /** How far the server is with an upload. */
  protected readonly progress = computed(() => this.player()?.progress());

  protected readonly isUpright = computed(() => !!uprightShape(this.sketch()));
  protected readonly shape = computed(() =>
    this.place() === 'full' ? uprightShape(this.sketch()) : null,
  );
  /** A small picture of all of it; films show their middle. */
  protected readonly isSmall = computed(
    () => this.place() === 'preview' && (this.player()?.mode() ?? 'still') === 'still',
  );

  /** A film of the video site is kept like a drawing, but there is nothing to draw on. */
  protected canDraw({ customType, externalId }: Sketch): boolean {
    return customType === 'CHLK' && !(externalId && filmId(externalId));
  }
}
