/*
 * Lists related drills and plans as cards and opens the pressed one in a modal viewer. Both
 * handlers end in one private method, which logs the kind of content and passes the whole list
 * with the index of the pressed card, so the viewer can start there and still reach the
 * neighbours.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AnalyticsService } from '../../core/analytics.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { DrillCardComponent } from '../../ui/cards/drill-card.component';
import { type CardPlan, SessionCardComponent } from '../../ui/cards/session-card.component';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import { RelatedModalHolderComponent } from './related-modal-holder.component';

/** Shows the drills and plans related to an item. */
@Component({
  selector: 'app-drills-related',
  imports: [CardSliderComponent, DrillCardComponent, SessionCardComponent, TranslatePipe],
  templateUrl: './drills-related.component.html',
  styleUrl: './drills-related.component.scss',
})
export class DrillsRelatedComponent {
  private readonly related = inject(RelatedNavModalService);
  private readonly analytics = inject(AnalyticsService);

  readonly drill = input<IDrill>();
  readonly sketch = input<CustomPracticeBean>();
  /** Undefined while loading. */
  readonly drills = input<IDrill[]>();
  readonly sessions = input<CardPlan[]>();
  /** Width of the page in px. */
  readonly width = input(0);

  protected openDrill(event: Event, slideIndex: number): void {
    this.open(event, 'drill', {
      drill: this.drill(),
      sketch: this.sketch(),
      relatedDrills: this.drills(),
      slideIndex,
    });
  }

  protected openSession(event: Event, slideIndex: number): void {
    const sessions = this.sessions();
    // The modal shows the first list it finds, drills before sessions, so relatedDrills must not
    // be passed along here or the plans would never appear.
    this.open(event, 'session', { drill: this.drill(), sessions, slideIndex });
  }

  private open(event: Event, type: string, inputs: Record<string, unknown>): void {
    // Keeps the press from also reaching handlers on the elements around the card.
    event.stopPropagation();
    this.analytics.logEvent('opened_related_content', { type });
    // The keys of inputs must equal the input names of the modal component. They are typed as
    // plain strings, so the compiler does not notice a misspelt one.
    void this.related.show(RelatedModalHolderComponent, inputs);
  }
}
