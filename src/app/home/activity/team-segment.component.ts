import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport } from '../../account/signed-in';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalAnimationService } from '../../ui/modal/modal-animation.service';
import { OverlayService } from '../../ui/modal/overlay.service';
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
      @if (activity.team.records()?.length === 0 && dialogs.mayChange()) {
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
  protected readonly myTeam = toSignal(inject(ManageMyTeamService).myTeam, { requireSync: true });
  protected readonly members = computed(() =>
    (this.myTeam()?.confirmedTeam ?? []).map(({ userAccount }) => userAccount),
  );

  protected async openMyTeam(): Promise<void> {
    const { MyTeamComponent } = await import('../team/my-team.component');
    const { data } = await this.overlays.open({
      component: MyTeamComponent,
      cssClass: 'my-team-modal',
      backdropDismiss: false,
      ...this.animations.fromRight,
    });
    if (data) this.activity.loadTeam(this.sport());
  }
}
