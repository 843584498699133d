import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, input, type OnChanges, type OnInit, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { IDrill } from '../../core/records/drill';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { SketchTitlePipe } from '../../ui/pipes/sketch-title.pipe';
import { cleanNumbersFromTitle } from '../../ui/texts';
import type { MoreProps } from '../../viewer/content-item';
import type { RatingPerson } from '../comments/rating';
import { describedTitle } from '../drill-fields';
import { type DescribedSketch, isBlank, noteSections } from './described-item';

/** Shows the texts of a drill or user-made item. Projected content goes next to the title. */
@Component({
  selector: 'app-drills-description',
  imports: [
    CleanTextPipe,
    CommunityProfileComponent,
    IconComponent,
    LuxonPipe,
    NgTemplateOutlet,
    SketchTitlePipe,
    TranslatePipe,
  ],
  host: { '[class.besideItem]': 'isPortrait() && !smallView()' },
  templateUrl: './drills-description.component.html',
  styleUrl: './drills-description.component.scss',
})
export class DrillsDescriptionComponent implements OnChanges, OnInit {
  readonly drill = input<IDrill>();
  readonly sketch = input<DescribedSketch>();
  readonly isPortrait = input(false);
  /** True on a narrow page, which has one column. */
  readonly smallView = input(true);
  readonly isOwner = input(false);
  readonly moreProps = input<MoreProps>();
  /** Keeps room for texts that are still loading, so that the others don't move when they arrive. */
  readonly waiting = input(false);
  /** The author, if shown beside the texts. */
  readonly showUser = input<RatingPerson>();

  readonly editText = output<true>();

  protected readonly item = computed(
    () => (this.drill() ?? this.sketch() ?? {}) as Partial<IDrill> & Partial<DescribedSketch>,
  );
  protected readonly title = computed(() => {
    const title = describedTitle(this.item());
    return this.drill() ? cleanNumbersFromTitle(title) : title;
  });
  protected readonly columns = computed(() => noteSections(this.item(), this.waiting()));
  protected readonly hasNothing = computed(() => {
    const { description, coachingPoints } = this.item();
    return !!this.sketch() && !description && !coachingPoints;
  });

  /** Whether to show the author and date below a portrait item. */
  protected readonly namesMaker = computed(
    () => !!this.sketch()?.user && this.isPortrait() && !this.smallView() && !this.showUser(),
  );

  /** Changes the record itself, because the parent component uses it, too. */
  ngOnChanges(): void {
    const item = this.item();
    if (item.pracCoachingPoints) {
      item.pracCoachingPoints = item.pracCoachingPoints.replaceAll('&amp;', '&');
    }
  }

  ngOnInit(): void {
    const sketch = this.sketch();
    if (sketch?.coachingPoints && isBlank(sketch.coachingPoints)) sketch.coachingPoints = '';
  }
}
