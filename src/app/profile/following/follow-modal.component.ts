/*
 * Shows one of two lists of people, chosen by tab, and opens the profile of a person in them. Both
 * lists are derived from the profile passed in, except that the user's own following list comes
 * from the signed-in profile; the selected tab then picks the list to show.
 */
import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { capitalizeName } from '../../account/person-name';
import { injectUser } from '../../account/signed-in';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { Person } from '../../core/records/person';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { FollowSizeDirective } from '../../ui/directives/follow-size.directive';
import { StackBarComponent } from '../../ui/modal/stack-bar.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import type { PersonProfile } from '../person-profile';

/**
 * These names are also the keys of the object that `lists` returns, so both have to change
 * together.
 */
export type FollowTab = 'followers' | 'following';

/** Lists a person's followers and the people they follow. */
@Component({
  selector: 'app-follow-modal',
  imports: [
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    FollowSizeDirective,
    PageMessageComponent,
    ProfileThumbComponent,
    StackBarComponent,
    TranslatePipe,
  ],
  templateUrl: './follow-modal.component.html',
  styleUrls: ['../../ui/choices.scss', './follow-modal.component.scss'],
})
export class FollowModalComponent {
  readonly profile = input.required<PersonProfile>();
  readonly tab = input<FollowTab>('followers');
  readonly fromSettings = input(false);

  private readonly nav = inject(NavWithParamsService);
  protected readonly tabs: FollowTab[] = ['followers', 'following'];
  /**
   * The user can switch tabs freely; a new value of the `tab` input overrides that choice.
   */
  protected readonly shownTab = linkedSignal(() => this.tab());
  private readonly user = injectUser();
  /**
   * Shows the user's current list if it is their own, because it can change while this page is
   * open.
   */
  protected readonly lists = computed(() => {
    const { followers, following } = this.profile();
    const { user, profile } = this.user();
    const isOwn = Number(this.profile().userAccount?.userAccountId) === Number(user?.userAccountId);
    // An empty array is truthy, so a user who has just unfollowed everybody sees an empty list and
    // not the older one from the input. That one is used only while the own profile is not loaded
    // or has no list.
    return { followers, following: [...((isOwn && profile?.following) || following || [])] };
  });
  protected readonly people = computed(() => this.lists()[this.shownTab()] ?? []);

  /**
   * Returns the name with initial capitals only. For people whom the person follows, other capitals
   * stay.
   */
  protected nameOf({ fullName = '' }: Person): string {
    // A follower stored as "ANNA LEE" is passed on as "anna lee" before the initials are set.
    return capitalizeName(this.shownTab() === 'followers' ? fullName.toLowerCase() : fullName);
  }

  protected openProfile(user: Person): void {
    this.nav.doNav({ profile: user.userAccountId }, { user });
  }
}
