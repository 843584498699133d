/*
 * Shares an item by handing its title, text and public link to the share dialog, together with a
 * callback that does the follow-up work. The callback records the share for the trending lists and
 * shows a notice. The warning about private items runs both right after the dialog is requested
 * and again in the callback.
 */
import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { isOwn } from '../../account/user-record';
import { tidyDescription, truncate } from '../../core/general-utils.service';
import { InteractionType } from '../../core/records/enums';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { TrendingService } from '../../core/trending.service';
import { NoticeService } from '../../ui/notice.service';
import { ShareService } from '../../ui/share/share.service';
import { htmlToText } from '../../ui/texts';
import { type MenuItem, sharedItem } from './menu-item';

/** Shares a drill or a user-made item by a link to the public site. */
@Service()
export class ShareItemService {
  private readonly account = inject(UserAccountService);
  private readonly notices = inject(NoticeService);
  private readonly publicSite = inject(SETTINGS).publicSite;
  private readonly sharing = inject(ShareService);
  private readonly toasts = inject(ToastService);
  private readonly trending = inject(TrendingService);

  share(item: MenuItem): void {
    // `MenuItem` has exactly one of `drill` and `sketch`, so this picks the one that is set.
    // Markup is removed before the text is cut to 60, so that the cut can't fall inside a tag. If
    // nothing is left, `sharedItem` uses the title alone as description.
    const text = htmlToText(tidyDescription(item.drill ?? item.sketch)).trim();
    const content = sharedItem(item, truncate(text, 60, true), this.publicSite);
    this.sharing.shareWithOptions(content, { url: content.url }, () => this.noteShared(item));
    // Also before, because a link may be copied without choosing where to share it.
    this.warnIfPrivate(item);
  }

  /** The link leads to the public site, which shows no private items. */
  private warnIfPrivate({ sketch }: MenuItem): void {
    if (!sketch?.privateContent) return;
    const advice = isOwn(sketch, this.account.currentUser())
      ? 'Others can open its link once “Available to public” is ticked under “Edit”.'
      : 'Only its owner can make it public.';
    void this.toasts.presentToast(`This is private. ${advice}`, undefined, undefined, 6000);
  }

  private noteShared(item: MenuItem): void {
    const { drill, sketch } = item;
    const { shared } = InteractionType;
    // A drill without a sport is recorded under -1. A private sketch that has no `user` isn't
    // recorded at all, but the notice and the warning below still follow.
    if (drill) {
      this.trending.record(drill.sportCodeId ?? -1, drill.practiceVariantId, 'DRILL', shared);
    } else if (sketch.user || !sketch.privateContent) {
      const { sportCodeId, customPracticeId } = sketch;
      this.trending.record(sportCodeId, customPracticeId, 'COMMUNITY_DRILL', shared);
    }
    this.notices.show('fas-share', 'drill.intModal.shared');
    this.warnIfPrivate(item);
  }
}
