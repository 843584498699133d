import {
  Component,
  DestroyRef,
  effect,
  inject,
  input,
  type OnInit,
  output,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { UserAccount } from '../../account/user-details';
import { AnalyticsService } from '../../core/analytics.service';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { inPortions } from '../../ui/in-portions';
import { injectClose } from '../../ui/modal/own-overlay';
import { PageMessageComponent } from '../../ui/page-message.component';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { OpenSessionService } from '../open-session.service';
import { type RecentPlan, RecentPlansService } from '../recent-plans.service';
import { isSameList } from './same-list';

/** Lists the user's plans, last changed first. */
@Component({
  selector: 'app-recent-plans',
  imports: [LuxonPipe, PageMessageComponent, SessionThumbComponent, TranslatePipe],
  host: { '[class.in-pop]': 'inPop()' },
  templateUrl: './recent-plans.component.html',
  styleUrl: './recent-plans.component.scss',
})
export class RecentPlansComponent implements OnInit {
  readonly user = input<UserAccount>();
  /** Whether the list is in a popover instead of the side menu. */
  readonly inPop = input(false);
  /**
   * Emits when the list has changed: false if it was loaded before this component was there, such as
   * for a wider window.
   */
  readonly recentChanges = output<boolean>();

  protected readonly recents = inject(RecentPlansService);
  private readonly opener = inject(OpenSessionService);
  private readonly analytics = inject(AnalyticsService);
  private readonly menus = inject(MenuController);
  private readonly close = injectClose();
  private readonly destroyRef = inject(DestroyRef);

  protected readonly loading = signal(true);
  private readonly plans = signal<RecentPlan[] | undefined>(undefined);
  protected readonly drawn = inPortions(this.plans);

  constructor() {
    // Clears the list when the user signs out.
    effect(() => {
      if (!this.user()) this.plans.set(undefined);
    });
  }

  /** Subscribes here, because the outputs have no listeners yet in the constructor. */
  ngOnInit(): void {
    let isNews = false;
    this.recents
      .recentPlans()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((plans) => this.show(plans, isNews));
    isNews = true;
  }

  private show(plans: RecentPlan[] | false | undefined, isNews: boolean): void {
    this.loading.set(!plans);
    if (!plans) return;
    const isChanged = !isSameList(this.plans() ?? [], plans);
    this.plans.set(plans);
    if (isChanged) this.recentChanges.emit(isNews);
  }

  protected async open(plan: RecentPlan): Promise<void> {
    const sessionEntityId = Number(plan.id);
    this.analytics.logEvent('opened_recent_plan');
    void this.opener.open(sessionEntityId, { ...plan, sessionEntityId });
    await this.close();
    await this.menus.close('m1');
  }
}
