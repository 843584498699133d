/*
 * Chooses between a player, a still picture and a message for one diagram. The player needs both
 * the active slide and some content; otherwise the first of drill, item and video that is set
 * decides the still.
 */
import { Component, computed, inject, input } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { DisplayPracticeComponent } from '../../viewer/player/display-practice.component';
import { type Diagram, ownShape } from './session-slides';

/**
 * Shows a diagram of the plan. It can be played on the current slide and is a still picture on the
 * others.
 */
@Component({
  selector: 'app-session-mob-diagram',
  imports: [DisplayPracticeComponent, DrillThumbComponent, SketchThumbComponent],
  host: { '[style.--own-shape]': 'shape()' },
  template: `
    @let shown = diagram();
    @if (isActive() && (shown.drill || shown.item || shown.video)) {
      <app-display-practice
        [drill]="shown.drill"
        [customPractice]="shown.item"
        [youtube]="shown.video"
        [inSessionScroller]="true"
        [canSwipe]="true"
      />
    } @else if (shown.drill) {
      <app-drill-thumb [drill]="shown.drill" />
    } @else if (shown.item) {
      <app-sketch-thumb [customPractice]="shown.item" />
    } @else if (shown.video) {
      <img alt="" [src]="stills + shown.video + '/0.jpg'" />
    } @else {
      <p>This diagram can’t be shown</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    img,
    app-drill-thumb,
    app-sketch-thumb {
      display: block;
      width: 100%;
    }

    p {
      padding: var(--space-6);
      color: var(--ink-quiet);
      text-align: center;
    }
  `,
})
export class DiagramComponent {
  readonly diagram = input.required<Diagram>();
  /**
   * When this turns false, the template removes the player and puts the still in its place, so
   * playback doesn't carry on in a slide that was left.
   */
  readonly isActive = input(false);

  /**
   * Goes to the host element as the CSS variable `--own-shape`, and is worked out again when the
   * diagram changes.
   */
  protected readonly shape = computed(() => ownShape(this.diagram()));
  /**
   * The template adds the video's id and `/0.jpg`, so id `abc` gives `/vi/abc/0.jpg` after the
   * configured base. `holdPictures` builds the same address to load stills ahead, so the two
   * patterns have to change together.
   */
  protected readonly stills = `${inject(SETTINGS).videoStills}/vi/`;
}
