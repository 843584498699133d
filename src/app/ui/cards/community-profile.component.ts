/*
 * Derives the portrait's address and the availability mark from the `user` input, so both follow
 * when another person is set. If the template reports a failed picture, `loadOther` hands the
 * address signal to `awaitPortrait`; taps go through `openProfile` to the navigation service.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import { awaitPortrait } from '../late-portrait';
import { ArchivedUserPipe } from '../pipes/archived-user.pipe';
import { isAvailableForWork, type ShownPerson } from '../portrait';
import { PortraitService } from '../portrait.service';

/** One line about a person: picture, name, role and country. A tap opens their profile. */
@Component({
  selector: 'app-community-profile',
  imports: [ArchivedUserPipe, NgTemplateOutlet, TranslatePipe],
  templateUrl: './community-profile.component.html',
  styleUrl: './community-profile.component.scss',
})
export class CommunityProfileComponent {
  readonly user = input<ShownPerson | null>();
  readonly imageSize = input(80);
  readonly clickable = input(true);

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly nav = inject(NavWithParamsService);
  private readonly portraits = inject(PortraitService);
  /**
   * Writable, unlike a computed signal, yet a new user or size still replaces whatever address was
   * set in between.
   */
  protected readonly userImageSrc = linkedSignal(() =>
    this.portraits.addressOf(this.user() ?? undefined, { size: this.imageSize(), chip: true }),
  );
  protected readonly availableForWork = computed(() =>
    isAvailableForWork(this.user() ?? undefined),
  );

  protected loadOther(): void {
    void awaitPortrait(this.userImageSrc, this.user, this.host);
  }

  /** Stops the tap from reaching the card around it, even if this profile can't be opened. */
  protected openProfile(event: Event, user: ShownPerson): void {
    event.stopPropagation();
    event.preventDefault();
    // Without an account id there is no profile to open, so the tap ends here, just as it does
    // when `clickable` is false.
    if (this.clickable() && user.userAccountId) {
      this.nav.doNav({ profile: user.userAccountId }, { user });
    }
  }
}
