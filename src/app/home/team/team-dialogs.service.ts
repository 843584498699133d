import { computed, inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectUser } from '../../account/signed-in';
import { asksForPupil } from '../../account/user-record';
import { OverlayService } from '../../ui/modal/overlay.service';
import { ManageMyTeamService } from '../manage-my-team.service';

/** Opens the small dialogs of the user's team. Their code is loaded when it is first needed. */
@Service()
export class TeamDialogsService {
  private readonly overlays = inject(OverlayService);
  private readonly user = injectUser();
  /** Whether the user may invite, accept and remove teammates. A class's team is up to its teacher. */
  readonly mayChange = computed(() => !asksForPupil(this.user()));
  private readonly team = toSignal(inject(ManageMyTeamService).myTeam, { requireSync: true });
  /** Number of team requests that the user can answer. */
  readonly requests = computed(() =>
    this.mayChange() ? (this.team()?.unconfirmedTeam?.length ?? 0) : 0,
  );

  async addTeammate(): Promise<void> {
    const { AddTeamMemberComponent } = await import('./add-team-member.component');
    await this.overlays.open({
      component: AddTeamMemberComponent,
      cssClass: 'add-team-modal',
      htmlAttributes: { 'aria-label': 'Add a teammate' },
    });
  }

  async explain(): Promise<void> {
    const { TeamTutorialComponent } = await import('./team-tutorial.component');
    await this.overlays.open({ component: TeamTutorialComponent, cssClass: 'team-modal' });
  }
}
