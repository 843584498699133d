import { inject, Service } from '@angular/core';
import { truncate } from '../core/general-utils.service';
import { InteractionType } from '../core/records/enums';
import { SETTINGS } from '../core/settings';
import { TrendingService } from '../core/trending.service';
import { NoticeService } from '../ui/notice.service';
import { ShareService } from '../ui/share/share.service';
import { sanitiseText } from '../ui/texts';
import type { PlanSummary } from './published-plan';

/** Hands plans on to others. */
@Service()
export class PlanSharingService {
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly notices = inject(NoticeService);
  private readonly sharing = inject(ShareService);
  private readonly trending = inject(TrendingService);

  /** The public link: a library plan's own page, else the one that publishing has made. */
  share(plan: PlanSummary): void {
    const isInLibrary = (plan.pricingTier ?? -1) >= 0;
    this.sharePublished(
      isInLibrary ? plan : { ...plan, publishedSessionUrl: `/published/${plan.publishId}` },
    );
  }

  sharePublished(plan: PlanSummary): void {
    const title = plan.publicTitle || plan.title || '';
    const story = truncate(sanitiseText(plan.shortStory), 60, true);
    const url = this.mainServer + plan.publishedSessionUrl;
    const description = story ? `${title} - ${story}` : title;
    this.sharing.shareWithOptions({ title, description, url }, { url }, () => {
      const { sportCodeId = -1, sessionEntityId } = plan;
      this.trending.record(sportCodeId, sessionEntityId, 'SESSION', InteractionType.shared);
      this.notices.show('fas-share', 'drill.intModal.shared');
    });
  }
}
