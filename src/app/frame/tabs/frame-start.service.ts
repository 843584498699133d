import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { asksForPupil } from '../../account/user-record';
import { AssistantLauncher } from '../assistant/assistant-launcher.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { FRAME_SECTIONS } from '../sections';

/** Runs once when a signed-in user enters the sections. */
@Service()
export class FrameStart {
  private readonly account = inject(UserAccountService);
  private readonly assistant = inject(AssistantLauncher);
  private readonly overlays = inject(OverlayService);
  private readonly pages = inject(FRAME_SECTIONS).pages;

  begin(): void {
    void this.assistant.followQuestions();
    void this.chooseStudent();
  }

  private async chooseStudent(): Promise<void> {
    if (!this.pages.studentProfiles || !asksForPupil(this.account.currentUser())) return;
    // Hides the last pupil's data until a pupil is chosen.
    this.account.setUserProfile(undefined);
    const component = await this.pages.studentProfiles();
    await this.overlays.open({ component, cssClass: 'studentModal', backdropDismiss: false });
  }
}
