/*
 * Fills the wide-screen home page with content for the current sport and opens what the user picks
 * through the HomeViewerService. An effect loads the sessions of the week whenever the sport's
 * code changes, and the list is undefined in the meantime. The slider of recent drills is reloaded
 * separately, each time the page is shown again.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { injectSport, injectUser } from '../../account/signed-in';
import { RecentDrillsSliderComponent } from '../../drills/recent-drills-slider';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { SanitiseTextPipe } from '../../ui/pipes/sanitise-text.pipe';
import { SportBannerComponent } from '../../ui/sport-banner.component';
import { HomeViewerService } from '../home-viewer.service';
import { SportsHubBannerComponent } from '../hub/sports-hub-banner.component';
import { LevelUpComponent } from '../level-up/level-up.component';
import { whenShownAgain } from '../scroll-to-row';
import { type WeekSession, WeekSessionsService } from '../week-sessions.service';

/** Shown beside the feed on wide screens while nothing is open there. */
@Component({
  selector: 'app-desktop-home',
  imports: [
    CardSliderComponent,
    IconComponent,
    IonContent,
    LevelUpComponent,
    RecentDrillsSliderComponent,
    RouterLink,
    SanitiseTextPipe,
    SessionThumbComponent,
    SportBannerComponent,
    SportsHubBannerComponent,
    StarRowComponent,
  ],
  templateUrl: './desktop-home.component.html',
  styleUrl: './desktop-home.component.scss',
})
export class DesktopHomeComponent {
  private readonly viewer = inject(HomeViewerService);
  private readonly week = inject(WeekSessionsService);
  protected readonly currentSport = injectSport();
  protected readonly currentUser = injectUser();
  protected readonly sessionsOfWeek = signal<readonly WeekSession[] | undefined>(undefined);
  /**
   * Undefined while the template has no such slider, which is why the reload is optional.
   */
  private readonly recentDrills = viewChild(RecentDrillsSliderComponent);

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    // The user may have opened a drill meanwhile.
    inject(DestroyRef).onDestroy(whenShownAgain(host, () => this.recentDrills()?.reload()));
    // Narrows the dependency to the code: if the sport object is replaced by another with the same
    // code, the effect doesn't run again and the list isn't cleared.
    const sport = computed(() => this.currentSport().sportCodeId);
    effect((onCleanup) => {
      // Clears the old sport's sessions at once, so they can't be seen or opened while the new
      // ones load.
      this.sessionsOfWeek.set(undefined);
      if (!sport()) return;
      // Reading the whole sport untracked keeps the code as the trigger. An empty reply is skipped
      // and leaves the list undefined.
      const subscription = this.week
        .of(untracked(this.currentSport))
        .subscribe((sessions) => sessions && this.sessionsOfWeek.set(sessions));
      onCleanup(() => subscription.unsubscribe());
    });
  }

  protected openResources(): void {
    void this.viewer.openResources();
  }

  protected goToSession(index: number): void {
    // The whole list goes to the viewer, in the same order, so that `index` points at the session
    // that was pressed.
    const content = (this.sessionsOfWeek() ?? []).map((one) => ({
      contentType: 'SESSION',
      content: one,
    }));
    const moreProps = { fromNewsfeed: true, isSOW: true };
    void this.viewer.open({ content, initialIndex: index, moreProps }, '');
  }
}
