/*
 * Lets the address decide which plan is open in the split view. `planParams` passes on the route's
 * parameters only if they fit the current sport, and the open state, the viewer and the child root
 * in the plans service follow from it. Closing the plan or choosing another sport therefore
 * navigates, and the new address comes back through the same signals.
 */
import { Component, computed, effect, inject, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { followSportOf } from '../../account/route-sport';
import { injectSport } from '../../account/signed-in';
import { loadWhenWanted } from '../../core/load-when-wanted';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { sportInAddress } from '../../core/sports/sport-in-address';
import { ContentService } from '../../frame/content.service';
import { injectIsPainted } from '../../ui/after-paint';
import { keepWhileClosing, SLIDE_MS } from '../../ui/keep-while-closing';
import { injectRouteParams } from '../../ui/route-params';
import { isNarrow } from '../../ui/screen-width';
import { SplitViewComponent } from '../../viewer/split-view/split-view.component';
import { PlansService } from '../plans.service';
import type { PlansParams } from './open-among';
import { PlanFromListComponent } from './plan-from-list.component';
import { SessionHomeComponent } from './session-home.component';

/** The plans tab: the sport's library, with the open plan beside or over it. */
@Component({
  selector: 'app-plans',
  imports: [PlanFromListComponent, SessionHomeComponent, SplitViewComponent, TranslatePipe],
  // With this class, the header shows a back button instead of its usual content.
  host: { '[class.categoryOpen]': 'isOpen()' },
  template: `
    <app-split-view [column]="column" [heading]="'tabs.plans' | translate" (closing)="close()">
      <app-session-home />
      <div detail class="opened">
        @defer (when shown() && hasViewer()) {
          @if (shown(); as shownParams) {
            <app-plan-from-list [params]="shownParams" />
          }
        }
      </div>
    </app-split-view>
  `,
  styles: `
    :host {
      --list-width: min(640px, 41.67%);

      display: flex;
      flex-direction: column;
    }

    .opened {
      height: 100%;
    }

    @media (width >= 1200px) {
      :host {
        --list-width: min(640px, 33.33%);
      }
    }
  `,
})
export class PlansComponent {
  private readonly plans = inject(PlansService);
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);
  private readonly sports = inject(SportDefinitionsService);
  private readonly heading = inject(ContentService);
  private readonly title: string = inject(TranslateService).instant('tabs.plans');

  private readonly params = injectRouteParams<PlansParams>(() => PlansComponent);
  private readonly haveSports = toSignal(this.sports.didLoad, { initialValue: false });
  private readonly sport = injectSport();
  /**
   * With `requireSync`, the stream must emit as soon as it is subscribed to, or `toSignal` throws.
   */
  private readonly childRoot = toSignal(this.plans.getChildRoot(), { requireSync: true });

  /** The parameters in the address, if they name a plan of the current sport. */
  private readonly planParams = computed(() => {
    const params = this.params();
    const { sportCodeId } = this.sport();
    // Without the sport definitions the folder can't be matched to a sport, so nothing opens until
    // they are there.
    if (!params.sessionFileName || !sportCodeId || !this.haveSports()) return undefined;
    const own = params.sportFolder && sportInAddress(this.sports, params.sportFolder);
    // Only a folder known to belong to another sport is turned down. With sport 3 chosen, a folder
    // of sport 5 gives undefined, while a missing or unknown folder still opens the plan.
    return own && own.sportCodeId !== sportCodeId ? undefined : params;
  });
  /**
   * Needs both, so the plan also closes when the child root is emptied under an unchanged address.
   */
  protected readonly isOpen = computed(() => !!this.childRoot() && !!this.planParams());
  private readonly isOpenStream = toObservable(this.isOpen);
  protected readonly column = {
    getChildRoot: () => this.isOpenStream,
    // Nothing to set: the address decides what is open.
    setChildRoot: () => undefined,
  };
  private readonly isPainted = injectIsPainted();
  /**
   * A plan in the address asks for the viewer's code at once, without waiting for `isPainted()`.
   */
  protected readonly hasViewer = loadWhenWanted(
    () => import('./plan-from-list.component'),
    () => !!this.planParams() || this.isPainted(),
  );
  protected readonly shown = keepWhileClosing(this.planParams, () => (isNarrow() ? SLIDE_MS : 0));
  private lastSport: number | undefined;

  constructor() {
    followSportOf(this.params, ({ sportFolder }) => sportFolder);
    effect(() => {
      const { sportCodeId } = this.sport();
      // `sportChanged` reads `params()`. If that were tracked, each new address would run it too,
      // and a link to another sport's plan could be sent back to the list.
      untracked(() => this.sportChanged(sportCodeId));
    });
    effect(() => {
      const hasPlan = !!this.planParams();
      this.plans.setChildRoot(hasPlan ? 'open' : '');
      if (!hasPlan) this.plans.setCurrentIndex(-1);
    });
  }

  /**
   * Ionic calls this each time the page is entered, also when it kept the page alive, so the
   * heading is set again on return.
   */
  ionViewWillEnter(): void {
    this.heading.setHeading(this.title);
  }

  protected close(): void {
    void this.nav.navigateBack('/app/plans');
  }

  /** When the user chooses another sport, shows its list instead of the plan that was open. */
  private sportChanged(code: number | undefined): void {
    const before = this.lastSport;
    // Stored before the early returns, so that the next change compares with the latest sport. On
    // the first run `before` is undefined, which leaves a directly opened plan in place.
    this.lastSport = code;
    const { sportFolder, sessionFileName } = this.params();
    if (!before || !sessionFileName || !sportFolder) return;
    // The address already fits the new sport, as after a link to one of its plans.
    if (sportInAddress(this.sports, sportFolder)?.sportCodeId === code) return;
    // The code that changed the sport may already be opening another page.
    const isStaying = !this.router.currentNavigation();
    // Ionic can keep this page alive behind another one, and a change of sport there must not pull
    // the user back here.
    if (isStaying && this.router.url.startsWith('/app/plans/'))
      void this.router.navigateByUrl('/app/plans');
  }
}
