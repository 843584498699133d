import { Directive, inject } from '@angular/core';
import { StepsBackService } from '../../ui/steps-back.service';
import { threadAddress } from '../answer-thread';
import { AttachedContentService } from './attached-content.service';

/** Opens the links in users' texts without leaving the app. */
@Directive({ selector: '[appThreadLinks]', host: { '(click)': 'follow($event)' } })
export class ThreadLinksDirective {
  private readonly steps = inject(StepsBackService);
  private readonly site = inject(AttachedContentService).site;

  /** Questions open in the app. Other sites open outside it, without access to this window. */
  protected follow(event: Event): void {
    const link = (event.target as Element).closest<HTMLAnchorElement>('.words a[href]');
    if (!link) return;
    const { host, pathname } = link;
    const isOurs = host.replace(/^www\./, '') === this.site;
    if (isOurs && pathname.startsWith('/drills/answers/')) {
      event.preventDefault();
      void this.steps.leaveFor(threadAddress({ pageName: pathname }), 'forward');
    } else if (host !== location.host) {
      link.target = '_system';
      link.rel = 'noopener';
    }
  }
}
