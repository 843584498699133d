/*
 * Loads a host component and its first page through the loaders in FRAME_SECTIONS, then opens the
 * host as an overlay. The groups reach the first page as rootParams, which the host receives next
 * to rootPage.
 */
import { inject, Service } from '@angular/core';
import type { VoucherGroup } from '../account/user-details';
import { OverlayService } from '../ui/modal/overlay.service';
import { FRAME_SECTIONS } from './sections';

/** Opens the tools for managing a group. */
@Service()
export class GroupToolsService {
  private readonly overlays = inject(OverlayService);
  private readonly pages = inject(FRAME_SECTIONS).pages;
  /**
   * Needs both loaders, the same condition without which open() returns and shows nothing.
   */
  readonly isAvailable = !!this.pages.groupTools && !!this.pages.groupToolsHost;

  async open(voucherAdminArray: readonly VoucherGroup[]): Promise<void> {
    const { groupTools, groupToolsHost } = this.pages;
    if (!groupTools || !groupToolsHost) return;
    const [component, rootPage] = await Promise.all([groupToolsHost(), groupTools()]);
    const componentProps = { rootPage, rootParams: { voucherAdminArray } };
    await this.overlays.open({ component, componentProps, cssClass: 'studentModal' });
  }
}
