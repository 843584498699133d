import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { detailStack, leaveStack } from '../../ui/detail-stack';
import type { MoreProps } from '../content-item';
import { type ListedItem, openerOf } from './openers';

/** Leads from an item back to where it was opened. */
@Service()
export class WayBackService {
  private readonly nav = inject(NavController);

  /** Closes the item with everything that lies over its list. */
  leave(props: MoreProps, item: ListedItem = {}): void {
    const { stack, address } = openerOf(props) ?? {};
    if (address) void this.nav.navigateBack(address(props, item));
    else if (stack) leaveStack(detailStack(stack), 'popToRoot');
  }

  /** Closes the item alone: a folder of the home page may lie under it on the same stack. */
  stepBack(props: MoreProps, page: HTMLElement, item?: ListedItem): void {
    if (openerOf(props)?.address) this.leave(props, item);
    else leaveStack(page.closest('ion-nav'), 'pop');
  }
}
