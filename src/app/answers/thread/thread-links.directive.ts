import { Directive, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { threadAddress } from '../answer-thread';
import { AttachedContentService } from './attached-content.service';

/** Follows the links in what people wrote. Whatever they lead to, the app stays where it is. */
@Directive({ selector: '[appThreadLinks]', host: { '(click)': 'follow($event)' } })
export class ThreadLinksDirective {
  private readonly nav = inject(NavController);
  private readonly site = inject(AttachedContentService).site;

  /** Questions open in the app; what lies elsewhere opens outside it, and learns nothing of this window. */
  protected follow(event: Event): void {
    const link = (event.target as Element).closest<HTMLAnchorElement>('.words a[href]');
    if (!link) return;
    const { host, pathname } = link;
    const isOurs = host.replace(/^www\./, '') === this.site;
    if (isOurs && pathname.startsWith('/drills/answers/')) {
      event.preventDefault();
      void link.closest('ion-modal')?.dismiss();
      void this.nav.navigateForward(threadAddress({ pageName: pathname }));
    } else if (host !== location.host) {
      link.target = '_system';
      link.rel = 'noopener';
    }
  }
}
