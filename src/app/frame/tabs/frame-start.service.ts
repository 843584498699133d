import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { AssistantLauncher } from '../assistant/assistant-launcher.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { FRAME_SECTIONS } from '../sections';

/** What happens once when a signed-in user comes to the sections. */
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

  /** In a shared school account the pupil says who is there; who looks after the group need not. */
  private async chooseStudent(): Promise<void> {
    const { user, voucherGroups } = this.account.currentUser();
    const isAdmin = voucherGroups?.some((group) => group.voucherAdmin === true);
    if (!this.pages.studentProfiles || !user?.isStudentUser || isAdmin) return;
    const component = await this.pages.studentProfiles();
    await this.overlays.open({ component, cssClass: 'studentModal', backdropDismiss: false });
  }
}
