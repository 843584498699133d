import { Directive, inject } from '@angular/core';
import { StepsBackService } from '../../ui/steps-back.service';
import { threadAddress } from '../answer-thread';
import { linkedPage } from '../linked-page';
import { openOutside, opensNewTab } from '../outside-link';
import { AttachedContentService } from './attached-content.service';

/** Opens the links in a thread's texts without leaving the app. */
@Directive({ selector: '[appThreadLinks]', host: { '(click)': 'follow($event)' } })
export class ThreadLinksDirective {
  private readonly steps = inject(StepsBackService);
  private readonly site = inject(AttachedContentService).site;

  /** Questions open in the app. Other sites open outside it, without access to this window. */
  protected follow(event: MouseEvent): void {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
    if (!link) return;
    const page = linkedPage(link.href, this.site);
    if (page?.type === 'question') {
      if (opensNewTab(event)) return;
      event.preventDefault();
      void this.steps.leaveFor(threadAddress({ pageName: page.page }), 'forward');
    } else if (link.host !== location.host) openOutside(link);
  }
}
