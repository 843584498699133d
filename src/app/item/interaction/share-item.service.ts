import { inject, Service } from '@angular/core';
import { tidyDescription, truncate } from '../../core/general-utils.service';
import { SETTINGS } from '../../core/settings';
import { InteractionType } from '../../core/records/enums';
import { NoticeService } from '../../ui/notice.service';
import { shownText } from '../../ui/texts';
import { TrendingService } from '../../core/trending.service';
import { ShareService } from '../../ui/share/share.service';
import { type MenuItem, sharedItem } from './menu-item';

/** Shares a drill or a user-made item by a link to the public site. */
@Service()
export class ShareItemService {
  private readonly notices = inject(NoticeService);
  private readonly publicSite = inject(SETTINGS).publicSite;
  private readonly sharing = inject(ShareService);
  private readonly trending = inject(TrendingService);

  share(item: MenuItem): void {
    const text = shownText(tidyDescription(item.drill ?? item.sketch)).trim();
    const content = sharedItem(item, truncate(text, 60, true), this.publicSite);
    this.sharing.shareWithOptions(content, { url: content.url }, () => this.noteShared(item));
  }

  private noteShared({ drill, sketch }: MenuItem): void {
    const { shared } = InteractionType;
    if (drill) {
      this.trending.record(drill.sportCodeId ?? -1, drill.practiceVariantId, 'DRILL', shared);
    } else if (sketch.user || !sketch.privateContent) {
      const { sportCodeId, customPracticeId } = sketch;
      this.trending.record(sportCodeId, customPracticeId, 'COMMUNITY_DRILL', shared);
    }
    this.notices.show('fas-share', 'drill.intModal.shared');
  }
}
