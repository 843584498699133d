import { Component, computed, input, output, viewChild } from '@angular/core';
import type { ItemPlace } from '../../item/item-layout';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { uprightShape } from '../../ui/cards/picture-shapes';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { videoId } from '../../ui/sketch-picture';
import { DisplayPracticeComponent } from '../../viewer/player/display-practice.component';
import type { Sketch } from '../sketch';

/**
 * The item with the buttons of its owner, at the top of its page. On a phone, an upright item is
 * small until the user enlarges it; on a wide page, it stands beside the texts.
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
  styleUrls: [
    '../../item/item-stage.scss',
    '../../item/owner-buttons.scss',
    './sketch-stage.component.scss',
  ],
})
export class SketchStageComponent {
  readonly sketch = input.required<Sketch>();
  readonly place = input.required<ItemPlace>();
  /** Whether to load the player instead of a picture. */
  readonly render = input(false);
  readonly isOwner = input(false);
  readonly isPrivate = input(false);
  /** Whether to show the author beside the picture. */
  readonly isSideLayout = input(false);
  readonly resized = output<void>();
  readonly editSketch = output<Event>();
  readonly editAnimation = output<Event>();
  readonly explain = output<void>();

  private readonly player = viewChild(DisplayPracticeComponent);
  /** The server's progress with an upload. */
  protected readonly progress = computed(() => this.player()?.progress());

  protected readonly shape = computed(() =>
    this.place() === 'full' || this.place() === 'besideTexts' ? uprightShape(this.sketch()) : null,
  );
  /** Whether the user can enlarge the item. */
  protected readonly hasSizes = computed(
    () => this.place() === 'preview' || this.place() === 'full',
  );
  /** Whether to show the item in a small size. A playing video is wider. */
  protected readonly isSmall = computed(
    () => this.place() === 'preview' && (this.player()?.mode() ?? 'still') === 'still',
  );

  /**
   * Returns whether there is a drawing to edit. Videos of the video site have the same type as
   * drawings.
   */
  protected canDraw({ customType, externalId }: Sketch): boolean {
    return customType === 'CHLK' && !(externalId && videoId(externalId));
  }
}
