import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { asksForPupil } from '../../account/user-record';
import { ApiService } from '../../core/api.service';
import { pageLoad } from '../../core/device/page-load';
import { openChannel } from '../../core/device/tabs';
import { HttpQueueService } from '../../core/http/http-queue.service';
import { loadWithRetry } from '../../core/load-when-wanted';
import { SETTINGS } from '../../core/settings';
import { OverlayService } from '../../ui/modal/overlay.service';
import { FRAME_SECTIONS } from '../sections';

/** Pages on which nobody is signed in yet. */
const SIGNED_OUT = /^\/(welcome|logged-out|register)/;

/** Runs once when a signed-in user enters the sections. */
@Service()
export class FrameStart {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly overlays = inject(OverlayService);
  private readonly pages = inject(FRAME_SECTIONS).pages;
  private readonly requests = inject(HttpQueueService);
  private readonly router = inject(Router);
  private readonly server = inject(SETTINGS).productionServer;

  begin(): void {
    void this.chooseStudent();
  }

  private async chooseStudent(): Promise<void> {
    const record = this.account.currentUser();
    if (!this.pages.studentProfiles || !asksForPupil(record)) return;
    // A turn begins with a fresh page. A page outside the frame may have shown what belongs to the
    // last pupil, and another one may be using the device by now.
    const before = this.router.currentNavigation()?.previousNavigation?.finalUrl?.toString();
    if (record.userProfile || (before && !SIGNED_OUT.test(before))) await pageLoad.reload();
    const tabs = openChannel('kestrova-pupils');
    const profiles = this.signOutLastPupil(tabs);
    // A pupil who is still at work in this tab is signed in again with the next request.
    if (tabs) tabs.onmessage = () => (this.requests.hasPupil = false);
    const component = await loadWithRetry(this.pages.studentProfiles);
    await this.overlays.open({
      component,
      componentProps: { profiles },
      cssClass: 'studentModal',
      backdropDismiss: false,
    });
  }

  /**
   * Signs the last pupil out on the server, and resolves to the profiles of all pupils. All other
   * requests wait for the reply, because a page that a link has opened could show that pupil's
   * plans. Tells the other tabs; if the request fails, the next one repeats it.
   */
  private signOutLastPupil(tabs?: BroadcastChannel): Promise<unknown> {
    const path = `${this.server}/drills/GetUsersProfiles.do`;
    this.requests.hasPupil = false;
    // Only this request doesn't wait, even if it must be repeated in a new session.
    const options = { quiet: true, isGood: Array.isArray };
    const reply = firstValueFrom(this.api.getKv(path, { signsPupilOut: true }, options));
    this.requests.sendPupil = () => reply;
    reply.then(
      () => tabs?.postMessage('ended'),
      () => (this.requests.sendPupil = () => this.signOutLastPupil(tabs)),
    );
    return reply;
  }
}
