import { inject, Injector, Service } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { SportChoiceService } from '../account/sport-choice.service';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { NavWithParamsService } from '../core/nav-with-params.service';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { ToastService } from '../core/toast.service';
import type { InteractionNotification } from '../item/notification/interaction-notification';
import { BackNavigationService } from '../ui/back-navigation.service';
import { RelatedNavModalService } from '../ui/related/related-nav-modal.service';
import { HomeSegmentService } from './home-segment.service';
import { type Target, targetOf } from './notification-target';

/** Opens the page or item that a notification is about. */
@Service()
export class NotificationOpenerService {
  private readonly account = inject(UserAccountService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly segments = inject(HomeSegmentService);
  private readonly profiles = inject(NavWithParamsService);
  private readonly injector = inject(Injector);
  private readonly related = inject(RelatedNavModalService);
  private readonly analytics = inject(AnalyticsService);
  private readonly menus = inject(MenuController);
  private readonly backNavigation = inject(BackNavigationService);
  private readonly toasts = inject(ToastService);

  async open(not: InteractionNotification): Promise<void> {
    const target = targetOf(not, {
      userAccountId: this.account.currentUser().user?.userAccountId,
      folderOf: (id) => this.sports.getFolderById(id),
    });
    if (target.profile) {
      const user = not.interactionUsers?.[0]?.userAccount ?? not.userAccount;
      if (user) this.profiles.doNav({ profile: user.userAccountId }, { user });
      return;
    }
    if (target.isDeleted) return void this.toasts.presentToast('This has been deleted.');
    const { route = '' } = target;
    const isWebAddress = /^https?:\/\//.test(route);
    const isPage = !!route && !isWebAddress;
    // Ask about unsaved work before the sport changes.
    if (isPage && !(await this.backNavigation.closeOverlays())) return;
    await this.sportChoice.setNamedSport(target);
    const { tracking } = not.pushCampaign ?? {};
    if (route && tracking) this.analytics.trackPageView(`/clickInsiteNoti/${tracking}`);
    if (isWebAddress) window.open(route, '_blank', 'noopener');
    if (isPage && !(await this.goTo(target, route))) return;
    // These open over the page, so they come last.
    if (target.sketch) void this.showSketch(not);
    if (target.plan) void this.openPlan(target.plan);
    await this.menus.close('m1');
  }

  private async goTo({ forward, segment }: Target, route: string): Promise<boolean> {
    const address = `/app/${route.replace(/^\/?(app\/)?/, '')}`;
    if (!(await this.backNavigation.leaveFor(address, forward ? 'forward' : 'root'))) return false;
    if (segment) this.segments.changeSegment(segment);
    return true;
  }

  private async showSketch({ chalkBoard }: InteractionNotification): Promise<void> {
    const { MediaBrowserComponent } =
      await import('../viewer/media-browser/media-browser.component');
    await this.related.show(MediaBrowserComponent, {
      content: [{ contentType: 'SKETCH', content: chalkBoard }],
      initialIndex: 0,
      relatedTo: { type: 'notification', subHeading: 'Sketch' },
    });
  }

  private async openPlan(id: number): Promise<void> {
    const { OpenSessionService } = await import('../planner/open-session.service');
    await this.injector.get(OpenSessionService).open(id);
  }
}
