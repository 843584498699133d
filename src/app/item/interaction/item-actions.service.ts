import { type DestroyRef, inject, Service } from '@angular/core';
import { whenNeverDone } from '../../account/first-time';
import { UserActionService } from '../../account/user-action.service';
import { AnalyticsService } from '../../core/analytics.service';
import { isUnderDialog } from '../../core/ionic/layers';
import { SectionServices } from '../../frame/sections';
import { NoticeService } from '../../ui/notice.service';
import { AddTargetsService } from '../add-targets.service';
import { isIdentified } from '../drill-fields';
import type { MenuItem, WholeDrill } from './menu-item';

/** Records the use of the interaction menu and adds items to the clipboard. */
@Service()
export class ItemActionsService {
  private readonly analytics = inject(AnalyticsService);
  private readonly notices = inject(NoticeService);
  private readonly sections = inject(SectionServices);
  private readonly addTargets = inject(AddTargetsService);
  private readonly userActions = inject(UserActionService);

  /**
   * Records that the menu was opened. Calls `showTryThis` if the user has never used the clipboard.
   */
  noteOpened(destroyRef: DestroyRef, showTryThis: () => void): void {
    void this.userActions.recordOnce('openedInteractionButton');
    whenNeverDone(this.userActions, 'usedClipboard', destroyRef, showTryThis);
    this.analytics.logEvent('opened_interaction_button');
  }

  /**
   * Adds an item to the clipboard. This stores no texts, so it waits for the complete drill only if
   * the drill's id or sport is still unknown.
   */
  async addToClipboard(item: MenuItem, whole?: WholeDrill): Promise<void> {
    if (item.drill && whole && !isIdentified(item.drill)) {
      const drill = await whole();
      if (drill === 'left') return;
      item = { drill };
    }
    this.userActions.recordUserAction('usedClipboard');
    this.analytics.logEvent('hit_add_to_clipboard');
    void this.sections.get('levelUp').then((levelUp) => levelUp?.getlevelUp());
    await this.addTargets.give('clipboard', item);
    // The clipboard shows the new item itself, unless a dialog covers it.
    if (isUnderDialog()) this.notices.show('fas-paste', 'drill.intModal.saved');
  }
}
