import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { UserAccountService } from '../account/user-account.service';
import {
  type InteractionNotification,
  isUnread,
} from '../item/notification/interaction-notification';
import { NotificationItemComponent } from '../item/notification/notification-item.component';
import { TryAgainDirective } from '../ui/directives/try-again.directive';
import { IconComponent } from '../ui/icon/icon.component';
import { asScrolled } from '../ui/in-portions';
import { NotificationOpenerService } from './notification-opener.service';
import { NotificationsService } from './notifications.service';

const PAGE = 10;

/** The user's notifications, inside the side menu. */
@Component({
  selector: 'app-notifications',
  imports: [TryAgainDirective, IconComponent, IonSpinner, NotificationItemComponent, TranslatePipe],
  templateUrl: './notifications.component.html',
  styleUrl: './notifications.component.scss',
})
export class NotificationsComponent {
  protected readonly service = inject(NotificationsService);
  private readonly opener = inject(NotificationOpenerService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly currentUser = inject(UserAccountService).currentUser();
  protected readonly notifications = signal<InteractionNotification[] | undefined>(undefined);
  private readonly end = viewChild<ElementRef<HTMLElement>>('end');
  protected readonly drawn = asScrolled(
    computed(() => this.notifications() ?? []),
    this.end,
  );
  /** Whether all rows are drawn, so that older notifications come next. */
  protected readonly isWhole = computed(() => this.drawn().length === this.notifications()?.length);
  protected readonly unreadCount = computed(
    () => this.notifications()?.filter((one) => isUnread(one) && !isFake(one)).length ?? 0,
  );
  protected readonly loading = signal(false);
  protected readonly failed = signal(false);
  protected readonly hasMore = signal(true);
  /**
   * Always offer more below a short list: notifications that were read since it was loaded are on
   * the older pages.
   */
  protected readonly offersMore = computed(
    () => this.hasMore() || (this.notifications()?.length ?? 0) < PAGE,
  );
  private checkOnce = true;

  constructor() {
    this.service
      .getNotifications()
      .pipe(takeUntilDestroyed(inject(DestroyRef)))
      .subscribe((list) => {
        this.notifications.set(list);
        if (!list || !this.checkOnce) return;
        this.checkOnce = false;
        if (list.length < PAGE) void this.loadOlder();
      });
  }

  protected async loadOlder(): Promise<void> {
    const id = this.currentUser.user?.userAccountId;
    if (!id || this.loading()) return;
    this.loading.set(true);
    this.failed.set(false);
    try {
      this.hasMore.set((await this.service.getOldData(id)) >= PAGE);
    } catch {
      this.failed.set(true);
    } finally {
      this.loading.set(false);
    }
  }

  /** Loads more near the end of the list. */
  protected onScroll(event: Event): void {
    const { scrollTop, scrollHeight, clientHeight } = event.target as HTMLElement;
    const isNearEnd = scrollHeight - scrollTop - clientHeight < 100;
    if (isNearEnd && this.isWhole() && this.hasMore() && !this.failed()) void this.loadOlder();
  }

  protected markAllRead(): void {
    for (const notification of this.notifications() ?? []) this.setViewed(notification);
  }

  private setViewed(notification: InteractionNotification): void {
    if (!isFake(notification)) this.service.setViewed(notification);
  }

  protected processClick(notification: InteractionNotification): void {
    this.setViewed(notification);
    void this.opener.open(notification);
  }

  protected back(): void {
    void this.host.closest('ion-nav')?.pop();
  }
}

const isFake = ({ interactionType }: InteractionNotification) => interactionType.name === 'fake';
