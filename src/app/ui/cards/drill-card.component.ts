import { Component, computed, input } from '@angular/core';
import type { PicturedItem } from '../../core/thumbnail.service';
import { CleanNumbersFromTitlePipe } from '../pipes/clean-numbers-from-title.pipe';
import { CleanTextPipe } from '../pipes/clean-text.pipe';
import { SanitiseTextPipe } from '../pipes/sanitise-text.pipe';
import { SketchTitlePipe } from '../pipes/sketch-title.pipe';
import type { PicturedSketch } from '../sketch-picture';
import { cleanNumbersFromTitle } from '../texts';
import { DrillThumbComponent } from './drill-thumb.component';
import { SketchThumbComponent } from './sketch-thumb.component';
import { StarRowComponent } from './star-row.component';

/** Fields of a drill that its card shows. */
export interface CardDrill extends PicturedItem {
  pracTitle?: string;
  practiceTitle?: string;
  title?: string;
  rating?: number;
  description?: string;
  pracDescription?: string;
  categoryName?: string;
  category?: string;
}

export interface CardSketch extends PicturedSketch {
  title?: string;
  description?: string;
  rating?: number;
}

/** Card of a drill, or of an item that a user made. The list around it handles taps. */
@Component({
  selector: 'app-drill-card',
  imports: [
    CleanNumbersFromTitlePipe,
    CleanTextPipe,
    DrillThumbComponent,
    SanitiseTextPipe,
    SketchThumbComponent,
    SketchTitlePipe,
    StarRowComponent,
  ],
  templateUrl: './drill-card.component.html',
  styleUrl: './content-card.scss',
})
export class DrillCardComponent {
  readonly drill = input<CardDrill | null>();
  readonly sketch = input<CardSketch | null>();
  /** The sketch's author. */
  readonly user = input<{ fullName?: string } | null>();
  /** Whether the card is on a person's profile. */
  readonly hasProfile = input(false);
  readonly isCommunity = input(false);
  readonly showDescription = input(false);
  readonly showCategory = input(false);
  /** Whether the card is in a list of top-rated drills. */
  readonly fromTop = input(false);
  readonly fromDrillHome = input(false);

  /** Drills rated 2.5 or lower are shown as not rated. */
  protected readonly showRating = computed(() => (this.drill()?.rating ?? 0) > 2.5);
  protected readonly titles = computed(() => {
    const drill = this.drill() ?? {};
    const { pracTitle, practiceTitle, title } = drill;
    const shown =
      this.fromTop() || this.fromDrillHome()
        ? [...(this.fromTop() ? [pracTitle] : []), ...(this.fromDrillHome() ? [title] : [])]
        : [practiceTitle || pracTitle];
    return shown.map(cleanNumbersFromTitle);
  });
}
