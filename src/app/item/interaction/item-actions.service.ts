import { type DestroyRef, inject, Service } from '@angular/core';
import { whenNeverDone } from '../../account/first-time';
import { UserActionService } from '../../account/user-action.service';
import { AnalyticsService } from '../../core/analytics.service';
import { isUnderDialog } from '../../core/toolkit/layers';
import { SectionServices } from '../../frame/sections';
import { NoticeService } from '../../ui/notice.service';
import { TakersService } from '../takers.service';
import type { MenuItem } from './menu-item';

/** Records the use of the interaction menu and adds items to the clipboard. */
@Service()
export class ItemActionsService {
  private readonly analytics = inject(AnalyticsService);
  private readonly notices = inject(NoticeService);
  private readonly sections = inject(SectionServices);
  private readonly takers = inject(TakersService);
  private readonly userActions = inject(UserActionService);

  /**
   * Records that the menu was opened. Calls `showTryThis` if the user has never used the clipboard.
   */
  noteOpened(destroyRef: DestroyRef, showTryThis: () => void): void {
    const opened = 'openedInteractionButton';
    whenNeverDone(this.userActions, opened, destroyRef, () =>
      this.userActions.recordUserAction(opened),
    );
    whenNeverDone(this.userActions, 'usedClipboard', destroyRef, showTryThis);
    this.analytics.logEvent('opened_interaction_button');
  }

  async addToClipboard(item: MenuItem): Promise<void> {
    this.userActions.recordUserAction('usedClipboard');
    this.analytics.logEvent('hit_add_to_clipboard');
    void this.sections.get('levelUp').then((levelUp) => levelUp?.getlevelUp());
    await this.takers.give('clipboard', item);
    // The clipboard shows the new item itself, unless a dialog covers it.
    if (isUnderDialog()) this.notices.show('fas-paste', 'drill.intModal.saved');
  }
}
