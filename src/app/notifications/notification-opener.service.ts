import { inject, Injector, Service } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { SportChoiceService } from '../account/sport-choice.service';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { NavWithParamsService } from '../core/nav-with-params.service';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { RelatedNavModalService } from '../ui/related/related-nav-modal.service';
import { HomeSegmentService } from './home-segment.service';
import type { InteractionNotification } from '../item/notification/interaction-notification';
import { targetOf } from './notification-target';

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
  private readonly nav = inject(NavController);

  async open(not: InteractionNotification): Promise<void> {
    const target = targetOf(not, {
      userAccountId: this.account.currentUser().user?.userAccountId,
      folderOf: (id) => this.sports.getFolderById(id),
    });
    if (target.profile) {
      const user = not.userAccount;
      if (user) this.profiles.doNav({ profile: user.userAccountId }, { user });
      return;
    }
    await this.sportChoice.setNamedSport(target);
    if (target.segment) this.segments.changeSegment(target.segment);
    if (target.sketch) void this.showSketch(not);
    const { route } = target;
    if (target.plan) void this.openPlan(target.plan);
    if (target.forward) void this.nav.navigateForward(`/app/${route}`);
    else if (route) this.go(route, not.pushCampaign?.tracking);
    await this.menus.close('m1');
  }

  private go(route: string, tracking: string | undefined): void {
    if (tracking) this.analytics.trackPageView(`/clickInsiteNoti/${tracking}`);
    if (/^https?:\/\//.test(route)) window.open(route, '_blank', 'noopener');
    else void this.nav.navigateRoot(`/app/${route.replace(/^\/?(app\/)?/, '')}`);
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
