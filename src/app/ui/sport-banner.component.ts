import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Sport } from '../core/sports/sport-definition';

/**
 * Returns the CSS classes that show a sport's picture behind an element; none until the sport is
 * known.
 */
export function sportBanner({
  sportNameHypenated: name,
}: Pick<Sport, 'sportNameHypenated'>): string {
  return name ? `sport-banner ${name.toLowerCase()}Banner` : '';
}

/**
 * Heading of a section on wide windows: the names of the sport and the section over the sport's
 * picture.
 */
@Component({
  selector: 'app-sport-banner',
  imports: [TranslatePipe],
  host: { '[class]': 'banner()' },
  template: `
    <h1>
      @if (sport().subscriptionSportName; as name) {
        <span>{{ 'sports.' + name | translate }}</span>
      }
      <br />
      <b>{{ section() }}</b>
    </h1>
  `,
  styles: `
    :host {
      display: flex;
      height: 180px;
      align-items: center;
      padding: 0 var(--space-8);
      color: var(--ink-inverse);
    }

    h1 {
      position: relative;
      padding-left: var(--space-6);
      font-size: 2.25rem;
      line-height: 1.05;
    }

    h1::before {
      position: absolute;
      top: 0;
      bottom: 0;
      left: 0;
      width: 6px;
      background: var(--action);
      content: '';
      transform: skewX(-12deg);
    }

    b {
      color: var(--action);
    }
  `,
})
export class SportBannerComponent {
  readonly sport = input.required<Sport>();
  readonly section = input.required<string>();
  protected readonly banner = computed(() => sportBanner(this.sport()));
}
