/*
 * Shows a dialog for one sport with a banner, a list of features and a button that adds the sport
 * to the user's own. The banner and the list are computed from the sport definition, so they
 * follow the input. Pressing the button sends the change through SportChangesService, and the
 * dialog closes with the result "added" once that has succeeded. After a failure it stays open for
 * another try.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import type { SportDefinition } from '../../core/sports/sport-definition';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { sportBanner } from '../../ui/sport-banner.component';
import { SportChangesService } from './sport-changes.service';
import { adding } from './sport-interest-change';

/**
 * The key is appended to "sportInfo." to find the translation, and it also identifies the row in
 * the template's loop, so two offers in one list must not share it.
 */
interface Offer {
  icon: IconName;
  key: string;
  params?: object;
}

/** What the app offers for a sport, and the button that adds it. */
@Component({
  selector: 'app-sport-info',
  imports: [IconComponent, IonSpinner, ModalBarComponent, TranslatePipe],
  template: `
    <app-modal-bar
      [heading]="'sports.' + sportDefinition().sportName | translate"
      (closed)="closeModal()"
    />
    <div class="banner" [class]="banner()"></div>
    <ul tabindex="0">
      @for (offer of offers(); track offer.key) {
        <li>
          <app-icon [name]="offer.icon" /> {{ 'sportInfo.' + offer.key | translate: offer.params }}
        </li>
      }
    </ul>
    <footer>
      <button type="button" class="wide-button main" [disabled]="working()" (click)="addSport()">
        @if (working()) {
          <ion-spinner aria-label="Saving" />
        } @else {
          <app-icon name="fas-plus" /> Add {{ 'sports.' + sportDefinition().sportName | translate }}
        }
      </button>
    </footer>
  `,
  styles: `
    :host {
      background: var(--panel);
      color: var(--ink-inverse);
    }

    .banner {
      flex: none;
      height: 128px;
    }

    ul {
      flex: 1;
      margin: 0;
      padding: var(--space-4) var(--space-6);
      overflow: auto;
      list-style: none;
    }

    li {
      display: flex;
      align-items: center;
      gap: var(--space-4);
      min-height: 52px;
    }

    li app-icon {
      color: var(--brand);
      font-size: 28px;
    }

    footer {
      padding: var(--space-4) var(--space-4) calc(var(--space-4) + env(safe-area-inset-bottom));
    }
  `,
})
export class SportInfoComponent {
  private readonly changes = inject(SportChangesService);
  private readonly close = injectClose<{ action: 'added' }>();
  readonly sportDefinition = input.required<SportDefinition>();
  /**
   * True while the change is being saved. It disables the button, which prevents a second request,
   * and shows the spinner in place of the label.
   */
  protected readonly working = signal(false);

  /** A sport without a picture of its own shows the general one. */
  protected readonly banner = computed(() => sportBanner(this.sportDefinition()));

  /**
   * Builds the list in display order, with false in the place of an offer that the sport lacks.
   * The boasts need the double negation: an empty or missing one would otherwise put its own value
   * in the list, and the filter below removes nothing but false.
   */
  protected readonly offers = computed(() => {
    const sport = this.sportDefinition();
    const offers: (Offer | false)[] = [
      !!sport.drillsBoast && {
        icon: 'fas-drills',
        key: 'drillBoastShort',
        params: { drillBoast: sport.drillsBoast },
      },
      { icon: 'fas-drills', key: 'createPlans' },
      sport.hasChalk && { icon: 'fas-chalkboard', key: 'drawDrills' },
      sport.hasAnimator && { icon: 'fas-drills', key: 'animateDrills' },
      sport.hasSOW && { icon: 'fas-plans', key: 'plans' },
      { icon: 'fas-cabinet-filing', key: 'folders' },
      sport.hasAnswers && { icon: 'fas-comments-alt', key: 'answers' },
      !!sport.plansBoast && {
        icon: 'fas-plans',
        key: 'plansBoastShort',
        params: { plansBoast: sport.plansBoast },
      },
    ];
    return offers.filter((offer) => offer !== false);
  });

  protected async addSport(): Promise<void> {
    this.working.set(true);
    try {
      // This rejects if the change could not be saved, which skips the closing below.
      // SportChangesService has shown the message by then.
      await this.changes.change(adding(this.sportDefinition().sportCodeId));
      void this.close({ action: 'added' });
    } catch {
      // The user has already seen the error, and can press the button again.
    } finally {
      this.working.set(false);
    }
  }

  /**
   * Closes without a result, so the opener can tell this from an added sport.
   */
  protected closeModal(): void {
    void this.close();
  }
}
