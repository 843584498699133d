/*
 * Shows the user's progress through the level-up tasks as a ring and a list, with unfinished tasks
 * first. The tasks come from a service as a signal, from which the order, the percentage and the
 * ring's dashes are computed. Opening a task leads to its tutorial, except for the app task, which
 * opens the advert.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import type { UserDetails } from '../../account/user-details';
import { AnalyticsService } from '../../core/analytics.service';
import { AdvertService } from '../../engagement/advert.service';
import type { LevelUpTask } from '../../engagement/level-up-tasks';
import { LevelUpService } from '../../engagement/level-up.service';
import { OnboardingService } from '../../engagement/onboarding.service';
import { levelUpTutorial } from '../../engagement/tutorials';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { CIRCLE, doneShare, openFirst } from './level-up-order';

/** How much of the app the user has tried, and which tasks are left. */
@Component({
  selector: 'app-level-up',
  imports: [CardSliderComponent, IconComponent, TranslatePipe],
  templateUrl: './level-up.component.html',
  styleUrl: './level-up.component.scss',
})
export class LevelUpComponent {
  readonly currentUser = input<UserDetails>({});
  readonly isDesktop = input(true);

  private readonly advert = inject(AdvertService);
  private readonly analytics = inject(AnalyticsService);
  private readonly tutorials = inject(OnboardingService);
  /**
   * Has no value until the service first emits, so the computed values below must cope with
   * undefined. The subscription ends with the component.
   */
  private readonly tasks = toSignal(inject(LevelUpService).getlevelUp());
  private readonly platform = inject(Platform).is('desktop') ? 'Desktop' : 'Mobile';

  protected readonly levelUp = computed(() => openFirst(this.tasks() ?? []));
  /**
   * At 22 per cent the arc in `dashes` is 0.22 × 125.66, about 27.6. The gap after it is a full
   * circle long, so no second arc can appear on the ring.
   */
  protected readonly donePercentage = computed(() => this.tasks() && doneShare(this.tasks()!));
  /** Lengths of the ring's arc and of the gap after it. */
  protected readonly dashes = computed(
    () => `${((this.donePercentage() ?? 0) / 100) * CIRCLE} ${CIRCLE}`,
  );

  /**
   * For the app task `img` is already complete. For the others it is only the beginning, to which
   * an ending such as `Desktop.png` is added.
   */
  protected pictureOf({ img, link }: LevelUpTask): string {
    return link === 'app' ? img : `${img}${this.platform}.png`;
  }

  protected async openMod({ link }: LevelUpTask): Promise<void> {
    this.analytics.logEvent('interacted_with_levelup');
    if (link !== 'app') return this.tutorials.show(levelUpTutorial(link));
    this.analytics.logEvent('opened_app_level_up');
    await this.advert.openAdvert();
  }
}
