/*
 * Lays out the complete list of one person's drawings as a grid under a bar with the name and a
 * total. The list arrives ready from the opener, so nothing is loaded or filtered here. Pressing a
 * card opens the viewer on the whole list, starting at that card.
 */
import { Component, inject, input } from '@angular/core';
import { DrillCardComponent } from '../../ui/cards/drill-card.component';
import { StackBarComponent } from '../../ui/modal/stack-bar.component';
import { injectWidth } from '../../ui/own-width';
import type { ShownPerson } from '../../ui/portrait';
import { CardGridComponent } from '../../viewer/result-grids/card-grid.component';
import type { ProfileSketch } from '../person-profile';
import { PublishedItemsService } from './published-items.service';

/** All public drawings, animations and videos of one person. */
@Component({
  selector: 'app-view-all-drills',
  imports: [CardGridComponent, DrillCardComponent, StackBarComponent],
  template: `
    <app-stack-bar [heading]="user()?.fullName ?? ''" line="Sketches" [person]="user()" />
    <h2>Total: {{ sketches().length }} Sketches</h2>
    <app-card-grid
      [items]="sketches()"
      [width]="width()"
      [textHeight]="93"
      (opened)="viewSketch($event)"
    >
      <ng-template let-sketch>
        <app-drill-card [sketch]="sketch" [hasProfile]="true" [user]="user()" />
      </ng-template>
    </app-card-grid>
  `,
  styleUrl: './view-all.scss',
})
export class ViewAllDrillsComponent {
  readonly sketches = input.required<readonly ProfileSketch[]>();
  /**
   * May be missing; the bar then gets an empty heading.
   */
  readonly user = input<ShownPerson>();

  private readonly items = inject(PublishedItemsService);
  protected readonly width = injectWidth();

  /**
   * The grid and the viewer must receive the same list in the same order, because only the
   * position is passed on.
   */
  protected viewSketch(index: number): void {
    const heading = { profile: this.user(), subHeading: 'Sketches' };
    void this.items.open('SKETCH', this.sketches(), index, heading);
  }
}
