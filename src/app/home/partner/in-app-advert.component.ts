import { Component, DestroyRef, ElementRef, inject, input, output } from '@angular/core';
import type { PartnerCampaign } from '../../core/settings';
import { IconComponent } from '../../ui/icon/icon.component';

/** A sponsored card in the feed, which reports views and taps. */
@Component({
  selector: 'lib-in-app-advert',
  imports: [IconComponent],
  template: `
    <button type="button" class="label" (click)="explainPartnerPromotion.emit($event)">
      PARTNER PROMOTION
    </button>
    <a
      class="picture"
      target="_system"
      rel="noopener"
      [href]="campaign().url"
      (click)="recordClick.emit(campaign().campaignName)"
    >
      <img [src]="campaign().advertImage" [alt]="campaign().campaignName" />
    </a>
    <a
      class="more"
      target="_system"
      rel="noopener"
      [href]="campaign().url"
      [style.background]="campaign().bgColour"
      [style.color]="campaign().fgColour"
      (click)="recordClick.emit(campaign().campaignName)"
    >
      Learn More
      <app-icon name="fas-chevron-right" />
    </a>
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
      border: 1px solid var(--line);
      border-radius: var(--corner);
      background: var(--card);
    }

    .label {
      display: block;
      min-height: var(--target);
      padding: 0 var(--space-4);
      margin-left: auto;
      color: var(--ink-quiet);
      font-size: var(--text-xs);
      font-weight: 700;
    }

    .picture {
      display: block;
      aspect-ratio: 100 / 66;

      img {
        width: 100%;
        height: 100%;
        object-fit: cover;
      }
    }

    .more {
      display: flex;
      min-height: 48px;
      align-items: center;
      justify-content: space-between;
      padding: 0 var(--space-4);
      font-weight: 700;
      text-decoration: none;

      &:hover {
        text-decoration: underline;
      }
    }
  `,
})
export class InAppAdvertComponent {
  readonly campaign = input.required<PartnerCampaign>();
  /** Emits the partner's name whenever the card comes into view. */
  readonly recordView = output<string>();
  readonly recordClick = output<string>();
  readonly explainPartnerPromotion = output<Event>();

  constructor() {
    let wasInViewport = false;
    const sight = new IntersectionObserver((entries) => {
      const { intersectionRatio, isIntersecting } = entries[entries.length - 1];
      // Touching edges count as an intersection, but show nothing.
      const isVisible = isIntersecting && intersectionRatio > 0;
      if (isVisible && !wasInViewport) this.recordView.emit(this.campaign().campaignName);
      wasInViewport = isVisible;
    });
    sight.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => sight.disconnect());
  }
}
