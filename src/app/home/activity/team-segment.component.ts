/*
 * Shows the user's team above the activity of the team list, each with its own source and its own
 * failure handling. The team comes from `ManageMyTeamService` as a signal and fills the strip of
 * coaches. The activity comes from `ActivityService`. An empty list is answered here with one of
 * two texts, depending on whether the user may change the team. While the records are still
 * undefined, the rows component is rendered and shows its placeholders or its error.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport, injectUser } from '../../account/signed-in';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalAnimationService } from '../../ui/modal/modal-animation.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PageMessageComponent } from '../../ui/page-message.component';
import { ActivityService } from '../activity.service';
import { ManageMyTeamService } from '../manage-my-team.service';
import { TeamDialogsService } from '../team/team-dialogs.service';
import { ActivityRowsComponent } from './activity-rows.component';
import { CoachStripComponent } from './coach-strip.component';

/** The user's team, and the activity of teammates and followed coaches. */
@Component({
  selector: 'app-team-segment',
  imports: [
    ActivityRowsComponent,
    CloseMenuOnScrollDirective,
    CoachStripComponent,
    IconComponent,
    IonButton,
    IonContent,
    PageMessageComponent,
    TranslatePipe,
  ],
  template: `
    <ion-content closeMenuOnScroll [scrollEvents]="true">
      @if (myTeam()) {
        <h2>
          {{ 'newsfeed.myteam.myTeam' | translate }}
          <button type="button" class="manage" (click)="openMyTeam()">
            Manage
            @if (dialogs.requests(); as requests) {
              <span class="count">{{ requests }}</span>
            }
          </button>
        </h2>
        <app-coach-strip
          [coaches]="members()"
          [label]="'newsfeed.myteam.myTeam' | translate"
          [canAdd]="dialogs.mayChange()"
          (add)="dialogs.addTeammate()"
        />
      } @else if (team.hasFailed()) {
        <h2>{{ 'newsfeed.myteam.myTeam' | translate }}</h2>
        <app-page-message
          class="trouble"
          heading="Your team could not be loaded"
          button="Try again"
          [inLine]="true"
          (pressed)="loadTeam()"
        />
      }
      <h2>
        {{ 'newsfeed.activity.heading' | translate }}
        <button
          type="button"
          class="bare-button help"
          aria-label="About My Team"
          (click)="dialogs.explain()"
        >
          <app-icon name="far-question-circle" />
        </button>
      </h2>
      @if (activity.team.records()?.length === 0 && !dialogs.mayChange()) {
        <p class="end">What your class's teammates comment on, share and like will show here.</p>
      } @else if (activity.team.records()?.length === 0) {
        <div class="empty">
          <img src="assets/gfx/my-team/activity-empty.svg" alt="" />
          <strong>{{ 'newsfeed.myteam.startBuilding' | translate }}</strong>
          <p>{{ 'newsfeed.myteam.shareMaterials' | translate }}</p>
          <ion-button shape="round" (click)="dialogs.explain()">
            {{ 'newsfeed.myteam.howTo' | translate }}
          </ion-button>
        </div>
      } @else {
        <app-activity-rows [list]="activity.team" />
        @if (activity.team.isComplete()) {
          <p class="end">{{ 'newsfeed.myteam.noMore' | translate }}</p>
        }
      }
    </ion-content>
  `,
  styleUrl: './segment.scss',
})
export class TeamSegmentComponent {
  protected readonly activity = inject(ActivityService);
  protected readonly dialogs = inject(TeamDialogsService);
  private readonly animations = inject(ModalAnimationService);
  private readonly overlays = inject(OverlayService);
  private readonly sport = injectSport();
  private readonly user = injectUser();
  protected readonly team = inject(ManageMyTeamService);
  /**
   * `requireSync` demands a value at the moment of subscription, and `toSignal` throws without
   * one. The source must therefore emit synchronously. A falsy team hides the strip, and the
   * template then shows a message only if loading has failed.
   */
  protected readonly myTeam = toSignal(this.team.myTeam, { requireSync: true });
  /**
   * Only confirmed members get a portrait. Without a team the list is empty, not undefined, as the
   * strip expects an array.
   */
  protected readonly members = computed(() =>
    (this.myTeam()?.confirmedTeam ?? []).map(({ userAccount }) => userAccount),
  );

  /**
   * Runs when the user presses "Try again" after a failure. The result isn't returned here but
   * reaches the template through the `team` service.
   */
  protected loadTeam(): void {
    // The account may be absent, and then no request is sent, because the team is looked up by
    // this id.
    const { userAccountId } = this.user().user ?? {};
    if (userAccountId) this.team.getMyTeam(userAccountId);
  }

  /**
   * Opens the dialog for managing the team and reloads the activity if the dialog reports a
   * result.
   */
  protected async openMyTeam(): Promise<void> {
    // Imported on demand, so the dialog's code is loaded at the first opening and not with this
    // page.
    const { MyTeamComponent } = await import('../team/my-team.component');
    const { data } = await this.overlays.open({
      component: MyTeamComponent,
      cssClass: 'my-team-modal',
      backdropDismiss: false,
      ...this.animations.fromRight,
    });
    // Closing without data leaves the activity as it is. The sport is read after the dialog has
    // closed, so the reload uses the sport that is current by then.
    if (data) this.activity.loadTeam(this.sport());
  }
}
