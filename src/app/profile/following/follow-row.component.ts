/*
 * Shows the follower counts of a person and lets the user follow, unfollow or e-mail them. Whether
 * the user follows the person is derived from the loaded profiles, and a click overrides that
 * value with the result of the follow service. A parent is told only if the state really changed.
 * The counts open a dialog with the matching list, whose code is loaded at that moment.
 */
import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { FollowService } from '../../account/follow.service';
import { injectUser } from '../../account/signed-in';
import { UserAccountService } from '../../account/user-account.service';
import type { UserAccount } from '../../account/user-details';
import type { Person } from '../../core/records/person';
import { SETTINGS } from '../../core/settings';
import { IconComponent } from '../../ui/icon/icon.component';
import { RelatedNavModalService } from '../../ui/related/related-nav-modal.service';
import { contactLink, type PersonProfile, statusOf } from '../person-profile';
import type { FollowTab } from './follow-modal.component';

/**
 * Shows how many followers a person has and how many people they follow, with buttons to follow or
 * e-mail them.
 */
@Component({
  selector: 'app-follow-row',
  imports: [IconComponent, IonSpinner, TranslatePipe],
  template: `
    <span class="counts">
      <button type="button" (click)="openFollowModal('followers')">
        @let followers = profile().followers?.length ?? 0;
        <b>{{ followers }}</b>
        {{ followers === 1 ? 'Follower' : ('profile.followers' | translate) }}
      </button>
      <i aria-hidden="true">|</i>
      <button type="button" (click)="openFollowModal('following')">
        <b>{{ profile().following?.length ?? 0 }}</b> {{ 'profile.following' | translate }}
      </button>
    </span>
    <span class="ways">
      @if (canWrite()) {
        <a class="mail" target="_blank" rel="noopener" [href]="mail()">
          <app-icon name="fas-envelope" label="Email Coach" />
        </a>
      }
      @if (isOther()) {
        <button type="button" class="follow" [class.on]="isFollowing()" (click)="toggleFollowing()">
          @if (updatingFollowing()) {
            <ion-spinner name="dots" aria-label="Saving" />
          } @else {
            {{ (isFollowing() ? 'profile.following' : 'profile.follow') | translate }}
          }
        </button>
      }
    </span>
  `,
  styleUrl: './follow-row.component.scss',
})
export class FollowRowComponent {
  /**
   * Supplies the counts, the lists and the status flags, while `person` is the one who gets
   * followed or e-mailed.
   */
  readonly profile = input.required<PersonProfile>();
  readonly person = input.required<Partial<UserAccount>>();
  readonly isOther = input(false);
  readonly fromSettings = input(false);
  /** Emitted when the user has followed or unfollowed the person. */
  readonly changed = output<void>();

  private readonly account = inject(UserAccountService);
  private readonly follows = inject(FollowService);
  private readonly related = inject(RelatedNavModalService);
  private readonly office = inject(SETTINGS).coachContactAddress;
  private readonly signedIn = injectUser();

  /**
   * Converted once, so that the comparisons below do not depend on whether the id came as text or
   * as a number.
   */
  private readonly id = computed(() => Number(this.person().userAccountId));
  /** Read from the user's own profile, or from the person's until that has loaded. */
  protected readonly isFollowing = linkedSignal(() => {
    const { profile, user } = this.signedIn();
    const includes = (people: Person[] | undefined, id: number) =>
      !!people?.some(({ userAccountId }) => Number(userAccountId) === id);
    // The two branches search in opposite directions. For user 7 and person 12, a loaded profile
    // is searched for 12 among those the user follows; without it, 7 is looked up among the
    // person's followers. A missing list counts as not following.
    return profile
      ? includes(profile.following, this.id())
      : includes(this.profile().followers, Number(user?.userAccountId));
  });
  protected readonly updatingFollowing = signal(false);
  /**
   * One of the two flags is enough to show the e-mail link.
   */
  protected readonly canWrite = computed(() => {
    const { availableForWork, contactable } = statusOf(this.profile().userAccount);
    return !!availableForWork || !!contactable;
  });
  protected readonly mail = computed(() => contactLink(this.office, this.person()));

  constructor() {
    // Once the fresh profile is in the signed-in state, `isFollowing` is worked out again from it.
    if (!this.signedIn().profile) this.account.getFreshProfile();
  }

  protected async toggleFollowing(): Promise<void> {
    // Ignores further clicks while a request is running, since a second toggle would start from a
    // state that is about to change.
    if (this.updatingFollowing()) return;
    this.updatingFollowing.set(true);
    const before = this.isFollowing();
    // The numeric id is written after the spread so that it replaces the one in `person`.
    const user = { ...this.person(), userAccountId: this.id() };
    const now = await firstValueFrom(this.follows.toggleFollowing(user, before));
    this.updatingFollowing.set(false);
    this.isFollowing.set(now);
    // If the service returns the old state, for example false before and false after, the button
    // stays as it was and the parent hears nothing.
    if (now !== before) this.changed.emit();
  }

  protected async openFollowModal(tab: FollowTab): Promise<void> {
    // The import at the top of the file is for a type only and disappears when compiled, so the
    // dialog's code is fetched here at the first click.
    const { FollowModalComponent } = await import('./follow-modal.component');
    const fromSettings = this.fromSettings();
    await this.related.show(FollowModalComponent, { profile: this.profile(), fromSettings, tab });
  }
}
