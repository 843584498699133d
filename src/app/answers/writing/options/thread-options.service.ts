import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../../account/user-account.service';
import { truncate } from '../../../core/general-utils.service';
import { joinUrl } from '../../../core/http/addresses';
import { InteractionType } from '../../../core/records/enums';
import { SETTINGS } from '../../../core/settings';
import { SportDefinitionsService } from '../../../core/sports/sport-definitions.service';
import { TrendingService } from '../../../core/trending.service';
import { ReportService } from '../../../item/report/report.service';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { NoticeService } from '../../../ui/notice.service';
import { ShareService } from '../../../ui/share/share.service';
import { sanitiseText, htmlToText } from '../../../ui/texts';
import type { AnswerThread } from '../../answer-thread';
import type { ThreadChoice } from './answers-options.component';
import { authorOf, kindOf, recordsOf, type ThreadItem } from './thread-item';
import { type AfterOptions, ThreadStaffService } from './thread-staff.service';

/** Opens the menu of a question, an answer or a comment, and carries out the chosen action. */
@Service()
export class ThreadOptionsService {
  private readonly account = inject(UserAccountService);
  private readonly notices = inject(NoticeService);
  private readonly overlays = inject(OverlayService);
  private readonly reports = inject(ReportService);
  private readonly sharing = inject(ShareService);
  private readonly site = inject(SETTINGS).publicSite;
  private readonly sports = inject(SportDefinitionsService);
  private readonly staff = inject(ThreadStaffService);
  private readonly trending = inject(TrendingService);

  async open(event: Event, item: ThreadItem): Promise<AfterOptions> {
    const choice = await this.choose(event, item);
    switch (choice) {
      case undefined:
        return undefined;
      case 'share':
        this.share(item.thread);
        return undefined;
      case 'report':
        return this.report(item);
      default:
        return this.staff.act(choice, item);
    }
  }

  private async choose(event: Event, item: ThreadItem): Promise<ThreadChoice | undefined> {
    event.stopPropagation();
    const { AnswersOptionsComponent } = await import('./answers-options.component');
    const inputs = {
      ...item,
      sport: this.sports.getSportDefByName(item.thread.sportName ?? ''),
      adminAccess: !!this.account.currentUser().user?.adminAccess,
      targetUser: authorOf(item),
    };
    const label = `Options of the ${kindOf(item).toLowerCase()}`;
    return this.overlays.choose(event, AnswersOptionsComponent, inputs, label);
  }

  private share({ pageName = '', question, sportName = '', threadId, title }: AnswerThread): void {
    const text = truncate(htmlToText(sanitiseText(question?.message)), 60, true);
    const url = joinUrl(this.site, pageName);
    this.sharing.shareWithOptions(
      { title, description: `${title} - ${text}`, url },
      { url },
      () => {
        const sport = this.sports.getSportCodeId(sportName) ?? -1;
        this.trending.record(sport, threadId, 'QUESTION', InteractionType.shared);
        this.notices.show('fas-share', 'drill.intModal.shared');
      },
    );
  }

  private async report(item: ThreadItem): Promise<AfterOptions> {
    const kind = kindOf(item);
    const thanks = `Thank you, the ${kind} has been reported to the Kestrova Team.`;
    const record = item.comment ?? item.message ?? item.thread;
    if (!(await this.reports.report(kind, record, thanks))) return undefined;
    const flaggedInappropriate = kind === 'Question' || String(Date.now());
    for (const one of recordsOf(item)) Object.assign(one, { flaggedInappropriate });
    return 'changed';
  }
}
