import { computed, DestroyRef, ElementRef, inject, type Signal, signal } from '@angular/core';
import { whenNeverDone } from '../account/first-time';
import { UserAccountService } from '../account/user-account.service';
import { UserActionService } from '../account/user-action.service';
import { FooterNavService } from '../frame/footer-nav.service';
import type { MoreProps } from '../viewer/content-item';
import { canReturnToList, isFromFeed } from '../viewer/return-to-list/openers';
import { ReturnToListService } from '../viewer/return-to-list/return-to-list.service';
import { AddTargetsService } from './add-targets.service';
import { canAttach } from './attachable';
import { UserFavouritesService } from './favourites/user-favourites.service';
import { InteractionMenuService, type MenuInputs } from './interaction/interaction-menu.service';
import type { InteractionResult } from './interaction/interaction-modal.component';

/**
 * State and actions shared by the pages of all kinds of items. Each page creates its own instance.
 */
export class ItemPage {
  private readonly destroyRef = inject(DestroyRef);
  private readonly footer = inject(FooterNavService);
  private readonly menu = inject(InteractionMenuService);
  private readonly userActions = inject(UserActionService);
  private readonly returnToList = inject(ReturnToListService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly account = inject(UserAccountService);
  readonly user = this.account.currentUser().user;
  /** Tells which open drafts an item can be added to. */
  readonly addTargets = inject(AddTargetsService);

  readonly isFromFeed: Signal<boolean>;
  readonly canReturnToList: Signal<boolean>;
  readonly isScrolling = signal(false);
  /** Shows new users a hint at the interaction menu. */
  readonly showTryThis = signal(false);

  constructor(private readonly from: Signal<MoreProps>) {
    // Creating this service loads the user's favourites and ratings, which the item's menu shows.
    inject(UserFavouritesService);
    this.isFromFeed = computed(() => isFromFeed(from()));
    this.canReturnToList = computed(() => canReturnToList(from()));
  }

  /** Call this when the page has come into view. */
  entered(): void {
    whenNeverDone(this.userActions, 'openedInteractionButton', this.destroyRef, () =>
      this.showTryThis.set(true),
    );
  }

  /** Records an action when the user does it for the first time. */
  noteFirst(action: string): void {
    void this.userActions.recordOnce(action);
  }

  /** Whether an item can be added to a question or answer. */
  canAttach(item: Parameters<typeof canAttach>[0]): boolean {
    return canAttach(item, this.account.currentUser());
  }

  onScroll(event: { detail: { deltaY: number } }): void {
    const { deltaY } = event.detail;
    if (deltaY) this.isScrolling.set(deltaY > 0);
    this.footer.onScroll(event);
  }

  openMenu(event: Event, item: MenuInputs): Promise<InteractionResult | undefined> {
    event.stopPropagation();
    this.showTryThis.set(false);
    const fromFeed = this.isFromFeed();
    const showOpenInCat = fromFeed || !!this.from().fromRelated;
    return this.menu.open(event, { ...item, showOpenInCat }, fromFeed);
  }

  /** Closes all pages opened from the list. */
  leave(): void {
    this.returnToList.leave(this.from());
  }

  /** Closes only this page. */
  goBack(): void {
    this.returnToList.stepBack(this.from(), this.host);
  }
}
