import { Directive, inject } from '@angular/core';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { threadAddress } from '../answer-thread';
import { openOutside, opensNewTab } from '../outside-link';
import { parseSiteUrl } from '../site-url';
import { AttachedContentService } from './attached-content.service';

/** Opens the links in a thread's texts without leaving the app. */
@Directive({ selector: '[appThreadLinks]', host: { '(click)': 'follow($event)' } })
export class ThreadLinksDirective {
  private readonly backNavigation = inject(BackNavigationService);
  private readonly site = inject(AttachedContentService).site;

  /** Questions open in the app. Other sites open outside it, without access to this window. */
  protected follow(event: MouseEvent): void {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
    if (!link) return;
    const page = parseSiteUrl(link.href, this.site);
    if (page?.type === 'question') {
      if (opensNewTab(event)) return;
      event.preventDefault();
      void this.backNavigation.leaveFor(threadAddress({ pageName: page.page }), 'forward');
    } else if (link.host !== location.host) openOutside(link);
  }
}
