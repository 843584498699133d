import { inject, Service } from '@angular/core';
import { PopoverController } from '@ionic/angular/popover-controller';
import { AnalyticsService } from '../../core/analytics.service';

/** Counts who sees and follows a partner's promotion, and explains it. */
@Service()
export class InAppAdvertService {
  private readonly analytics = inject(AnalyticsService);
  private readonly popovers = inject(PopoverController);

  recordView(name: string): void {
    this.analytics.logEvent('inappadvertView', { 0: 'view', 1: name });
  }

  recordClick(name: string): void {
    this.analytics.logEvent('inappadvertClick', { 0: 'click', 1: name });
  }

  async partnerPromo(event: Event): Promise<void> {
    const { ExplainPartnerPromoComponent } = await import('./explain-partner-promo.component');
    const popover = await this.popovers.create({
      component: ExplainPartnerPromoComponent,
      event,
      cssClass: 'explainPartnerPromo',
    });
    await popover.present();
  }
}
