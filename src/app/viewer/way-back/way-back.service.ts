import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { detailStack, leaveStack } from '../../ui/detail-stack';
import type { MoreProps } from '../content-item';
import { type ListedItem, openerOf } from './openers';

/** Returns from an item to the place where it was opened. */
@Service()
export class WayBackService {
  private readonly nav = inject(NavController);

  /** Returns to the list and closes all pages above it. */
  leave(props: MoreProps, item: ListedItem = {}): void {
    const { stack, address } = openerOf(props) ?? {};
    if (address) void this.nav.navigateBack(address(props, item));
    else if (stack) leaveStack(detailStack(stack), 'popToRoot');
  }

  /** Closes only this page. On the home page, a folder may lie under it on the same stack. */
  stepBack(props: MoreProps, page: HTMLElement, item?: ListedItem): void {
    if (openerOf(props)?.address) this.leave(props, item);
    else leaveStack(page.closest('ion-nav'), 'pop');
  }
}
