import { Component, inject } from '@angular/core';
import { SETTINGS } from '../../core/settings';

/** Explains why there is a partner's card in the feed. */
@Component({
  selector: 'app-explain-partner-promo',
  template: `
    <p>
      <b>Partner Promotion</b> - Celebrating our sister
      <a [href]="campaign.productPage" target="_system" rel="noopener">
        Team management App Corvane
      </a>
      and its new integration with {{ campaign.campaignName }}, who offer this to everybody who
      signs up with them now.
    </p>
    <p>
      Learn more about integrating Corvane with {{ campaign.campaignName }}
      <a [href]="campaign.newsPage" target="_system" rel="noopener">here</a>.
    </p>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--space-4);
      color: var(--ink-quiet);
      font-size: var(--text-s);
    }

    p + p {
      margin-top: var(--space-3);
    }

    ::ng-deep ion-popover.explainPartnerPromo {
      --width: 300px;
    }
  `,
})
export class ExplainPartnerPromoComponent {
  protected readonly campaign = inject(SETTINGS).partnerCampaign;
}
