import { inject, Service } from '@angular/core';
import { AnalyticsService } from '../../core/analytics.service';
import { OverlayService } from '../../ui/modal/overlay.service';

/** Counts views and taps of a partner's promotion, and explains it. */
@Service()
export class InAppAdvertService {
  private readonly analytics = inject(AnalyticsService);
  private readonly overlays = inject(OverlayService);

  recordView(name: string): void {
    this.analytics.logEvent('inappadvertView', { 0: 'view', 1: name });
  }

  recordClick(name: string): void {
    this.analytics.logEvent('inappadvertClick', { 0: 'click', 1: name });
  }

  async partnerPromo(event: Event): Promise<void> {
    const { ExplainPartnerPromoComponent } = await import('./explain-partner-promo.component');
    const dialog = { component: ExplainPartnerPromoComponent, cssClass: 'explainPartnerPromo' };
    await this.overlays.open(dialog, event);
  }
}
