import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { writeClipboard } from '../../core/device/clipboard';
import type { IDrill } from '../../core/records/drill';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { copiedText } from './copied-text';

/** Actions on a drill for staff, and for accounts that may copy its texts. */
@Service()
export class DrillStaffService {
  private readonly account = inject(UserAccountService);
  private readonly overlays = inject(OverlayService);
  private readonly settings = inject(SETTINGS);
  private readonly toasts = inject(ToastService);

  canCopyText(): boolean {
    const { user } = this.account.currentUser();
    return this.settings.copyTextAccounts.includes(user?.userName ?? '');
  }

  async copyText(drill: IDrill): Promise<void> {
    const message = 'This drill text has been copied';
    await writeClipboard(copiedText(drill)).then(
      () => void this.toasts.presentToastWithOptions(message, '', 'top', 2500),
      () => undefined,
    );
  }

  /** Opens the menu. Resolves to true if the user asked for new related content. */
  async openOptions(event: Event, drill: IDrill): Promise<boolean> {
    const { DrillOptionsMenuComponent: component } =
      await import('./options/drill-options-menu.component');
    const componentProps = { drill, mp4Only: this.canCopyText() };
    const htmlAttributes = { 'aria-label': 'Staff options' };
    const menu = { component, componentProps, cssClass: 'drillOptions', htmlAttributes };
    return (await this.overlays.open(menu, event)).data === 'relatedContent';
  }
}
