/*
 * Reports what the user does with the category list and leaves the reaction to the parent. The
 * categories, the selected index and the width come in as inputs, and choices, retries and width
 * changes go out as outputs. The one thing written directly is the selected index, which goes to
 * the shared CommunityService.
 */
import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import { Component, inject, input, output } from '@angular/core';
import type { Sport } from '../core/sports/sport-definition';
import { FollowSizeDirective } from '../ui/directives/follow-size.directive';
import { RowKeysDirective } from '../ui/directives/row-keys.directive';
import { IconComponent } from '../ui/icon/icon.component';
import { PageMessageComponent } from '../ui/page-message.component';
import { SafePipe } from '../ui/pipes/safe.pipe';
import type { CommunityCategory } from './community-sketch';
import { CommunityService } from './community.service';

/** The list of categories beside the drawings on wide windows. It can be reduced to a strip. */
@Component({
  selector: 'app-community-cats',
  imports: [
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    FollowSizeDirective,
    IconComponent,
    PageMessageComponent,
    RowKeysDirective,
    SafePipe,
  ],
  templateUrl: './community-cats.component.html',
  styleUrl: './community-cats.component.scss',
})
export class CommunityCatsComponent {
  private readonly community = inject(CommunityService);
  readonly cats = input<readonly CommunityCategory[]>([]);
  readonly currentSport = input<Sport>({});
  readonly currentCatIndex = input(-1);
  readonly wideList = input(true);
  readonly hasFailed = input(false);
  readonly retry = output<void>();
  /** Emits the chosen category, or an empty text for all categories. */
  readonly categoryClicked = output<CommunityCategory | ''>();
  readonly showToggleClicked = output<boolean>();

  /**
   * The index is stored before the event goes out, so a listener that reads it from the service
   * already finds the new one. The currentCatIndex input isn't changed here; it follows only when
   * the parent passes a new value.
   */
  protected choose(category: CommunityCategory | '', index: number): void {
    this.community.setCurrentCatIndex(index);
    this.categoryClicked.emit(category);
  }

  protected toggle(): void {
    // Emits the wanted state, not the present one: a wide list emits false. The width stays as it
    // is until the parent changes the wideList input.
    this.showToggleClicked.emit(!this.wideList());
  }
}
