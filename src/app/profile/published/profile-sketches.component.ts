/*
 * Shows one person's drawings as a section of cards, or nothing if the list is empty. The parent
 * supplies a list that is already filtered; this component shows and passes it on as it is. A
 * pressed card opens the viewer at its position, and "view all" opens a grid with the same list.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { DrillCardComponent } from '../../ui/cards/drill-card.component';
import type { ShownPerson } from '../../ui/portrait';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import type { ResultSection } from '../../viewer/result-section/result-section';
import { ResultSectionComponent } from '../../viewer/result-section/result-section.component';
import type { ProfileSketch } from '../person-profile';
import { PublishedItemsService } from './published-items.service';

/** A person's public drawings, animations and videos. */
@Component({
  selector: 'app-profile-sketches',
  imports: [DrillCardComponent, ResultSectionComponent],
  template: `
    @if (sketches().length) {
      <app-result-section
        [section]="section()"
        (viewAll)="openViewAll()"
        (opened)="viewSketch($event)"
      >
        <ng-template let-sketch>
          <app-drill-card [sketch]="sketch" [hasProfile]="true" [user]="user()" />
        </ng-template>
      </app-result-section>
    }
  `,
})
export class ProfileSketchesComponent {
  readonly sketches = input.required<readonly ProfileSketch[]>();
  readonly user = input<ShownPerson>();
  readonly noTitle = input(false);
  readonly isOther = input(false);

  private readonly items = inject(PublishedItemsService);
  private readonly related = inject(RelatedNavModalService);
  private readonly texts = inject(TranslateService);
  /**
   * The flag becomes part of the translation key, giving "profile.sketches.titletrue" for another
   * person and "profile.sketches.titlefalse" for the user. Both keys must exist under exactly
   * these names.
   */
  protected readonly section = computed((): ResultSection<ProfileSketch> => ({
    heading: this.texts.instant(`profile.sketches.title${this.isOther()}`),
    items: this.sketches(),
    noTitle: this.noTitle(),
    viewAllAbove: 5,
    first: 5,
    cardWidth: 162,
    counted: 'Sketches',
    countPicture: './assets/gfx/drills-icon-orange.svg',
  }));

  /**
   * The index comes from a section built on sketches() in unchanged order, so it fits the same
   * list here. Sorting or filtering only one of them would open the wrong drawing.
   */
  protected viewSketch(index: number): void {
    const heading = { profile: this.user(), subHeading: 'Sketches' };
    void this.items.open('SKETCH', this.sketches(), index, heading);
  }

  protected async openViewAll(): Promise<void> {
    const { ViewAllDrillsComponent } = await import('./view-all-drills.component');
    // These are the present values, not the signals, so the names must match the inputs of the
    // opened component.
    const inputs = { user: this.user(), sketches: this.sketches() };
    await this.related.show(ViewAllDrillsComponent, inputs);
  }
}
