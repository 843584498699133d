import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { detailStack, leaveStack } from '../../ui/detail-stack';
import type { MoreProps } from '../content-item';
import { openerOf } from './openers';

/** Returns from an item to the place where it was opened. */
@Service()
export class ReturnToListService {
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);

  /** Returns to the list and closes all pages above it. */
  leave(props: MoreProps): void {
    const { stack, address } = openerOf(props) ?? {};
    if (address) void this.nav.navigateBack(address(props, this.router.url));
    else if (stack) leaveStack(detailStack(stack), 'popToRoot');
  }

  /** Closes only this page. On the home page, a folder may lie under it on the same stack. */
  stepBack(props: MoreProps, page: HTMLElement): void {
    if (openerOf(props)?.address) this.leave(props);
    else leaveStack(page.closest('ion-nav'), 'pop');
  }
}
