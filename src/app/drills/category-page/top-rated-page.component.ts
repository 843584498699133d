import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import type { IDrill } from '../../core/records/drill';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { DrillCardComponent } from '../../ui/cards/drill-card.component';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { IconComponent } from '../../ui/icon/icon.component';
import type { SportCategory } from '../drill';

/**
 * Shows a category's five best drills beside its list, on wide windows and until a drill is open.
 */
@Component({
  selector: 'app-top-rated-page',
  imports: [
    CardSliderComponent,
    DrillCardComponent,
    IconComponent,
    IonContent,
    RouterLink,
    TranslatePipe,
  ],
  template: `
    <ion-content>
      <h1>
        @if (currentSport().subscriptionSportName; as name) {
          <span>{{ 'sports.' + name | translate }}</span>
        }
        <br />
        <b [innerHTML]="cat()?.catTitle"></b>
      </h1>
      @if (isLoading()) {
        <div class="waiting" aria-busy="true">
          @for (card of [1, 2, 3]; track card) {
            <div class="shape"></div>
          }
        </div>
      } @else if (orderedDrills().length) {
        <h2>
          <app-icon name="fas-medal" />
          {{ 'drill.homePage.topRated' | translate }}
        </h2>
        <app-card-slider [items]="orderedDrills()" [label]="'drill.homePage.topRated' | translate">
          <ng-template let-drill>
            <a [routerLink]="'/app/' + drill.linkHref">
              <app-drill-card [drill]="drill" [showDescription]="true" [fromTop]="true" />
            </a>
          </ng-template>
        </app-card-slider>
      }
    </ion-content>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
      min-width: 0;
    }

    h1,
    h2 {
      margin: var(--space-6) var(--space-6) 0;
    }

    h1 {
      line-height: 1.15;

      span {
        color: var(--ink-quiet);
        font-size: var(--text-s);
        text-transform: uppercase;
      }
    }

    h2 {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      font-size: var(--text-m);

      app-icon {
        color: var(--action);
        font-size: var(--text-l);
      }
    }

    app-card-slider {
      --slider-inset: var(--space-6);

      margin-top: var(--space-2);
    }

    .waiting {
      display: flex;
      gap: var(--space-2);
      overflow: hidden;
      margin: 58px 0 0 var(--space-6);

      .shape {
        width: 260px;
        height: 290px;
        flex: none;
        border-radius: var(--corner);
      }
    }

    a {
      border-radius: var(--corner);
      text-decoration: none;
    }
  `,
})
export class TopRatedPageComponent {
  readonly orderedDrills = input<IDrill[]>([]);
  readonly isLoading = input(false);
  readonly currentSport = input<Partial<SportDefinition>>({});
  readonly cat = input<SportCategory | null>();
}
