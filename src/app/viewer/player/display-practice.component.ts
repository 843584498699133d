import { Component, input, output } from '@angular/core';
import type { IDrill } from '../../drills/drill';
import type { CustomPracticeBean } from '../../planner/custom-practice';

/** Shows a drill or sketch as what it is: a still, a film or an animation. */
@Component({ selector: 'app-display-practice', template: '' })
export class DisplayPracticeComponent {
  /** Goes before `customPractice`. */
  readonly drill = input<IDrill>();
  readonly customPractice = input<CustomPracticeBean>();
  /** The id of a film of the video site. */
  readonly youtube = input<string>();
  /** Upright films get an upright frame. */
  readonly inPortrait = input(false);
  /** The film's greatest width in px; 0 for none. */
  readonly targetWidth = input(0);
  /** Draws a sketch's still as background. */
  readonly isPlayer = input(false);
  /** Lets a swipe of a surrounding carousel start here. */
  readonly canSwipe = input(false);
  readonly inDrills = input(false);
  readonly inSessionScroller = input(false);
  /** The cover or an older animation was tapped. */
  readonly clicker = output<true>();
}
