/*
 * Opens the menu of things to create and carries out the choices that need nothing from the
 * caller: a plan, an upload or a film. The chalkboard and the animator are returned for the caller
 * to start. A caller gets undefined both when nothing was chosen and when the choice was dealt
 * with here.
 */
import { inject, Service } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { Sport } from '../core/sports/sport-definition';
import { CreateService } from '../frame/create.service';
import { UploadWindowService } from '../sketches/uploads/upload-window.service';
import { FabService } from '../ui/fab.service';
import { OverlayService } from '../ui/modal/overlay.service';
import type { CreateAnswer } from './attachment/answer-attachment-modal.component';

/** What the menu leaves to its opener. */
export type CreateChoice = 'chalkboard' | 'animator';

/** The app-wide menu of what a coach can make. */
@Service()
export class CreateMenuService {
  private readonly creation = inject(CreateService);
  private readonly fab = inject(FabService);
  private readonly nav = inject(NavController);
  private readonly overlays = inject(OverlayService);
  private readonly uploads = inject(UploadWindowService);
  private isOpen = false;

  /** Uploads and films of the video site begin here; only the other choices are handed on. */
  async open(currentSport: Sport | undefined, hideAnim = false): Promise<CreateChoice | undefined> {
    // A second tap while the menu loads.
    if (this.isOpen) return undefined;
    // Set before the first await, so a second call can't slip in while the code of the menu is
    // fetched. It is cleared on failure too, or the menu could not be opened again.
    this.isOpen = true;
    const answer = await this.ask(currentSport, hideAnim).finally(() => (this.isOpen = false));
    // Its fan would lie over what is made.
    if (answer) this.fab.fabMessages.next('closeIfOpen');
    // These branches leave just the two values of CreateChoice or undefined, so the compiler
    // objects if a new answer is added to the menu and not handled here.
    if (answer === 'plan') await this.creation.createPlan();
    else if (answer === 'upload') await this.upload();
    else if (answer === 'film') await this.addFilm(currentSport);
    else return answer;
    return undefined;
  }

  /**
   * The menu is loaded on first use. The names in componentProps must match the inputs of the
   * component.
   */
  private async ask(currentSport: Sport | undefined, hideAnim: boolean) {
    const { AnswerAttachmentModalComponent } =
      await import('./attachment/answer-attachment-modal.component');
    const { data } = await this.overlays.open<CreateAnswer>({
      component: AnswerAttachmentModalComponent,
      componentProps: { currentSport, hideAnim },
      cssClass: 'answer-attachment-modal',
    });
    return data;
  }

  /**
   * Moves to the folders only if an upload has begun; after any other result the user stays on the
   * page.
   */
  private async upload(): Promise<void> {
    if ((await this.uploads.open()) === 'uploading') await this.nav.navigateRoot('/app/folders');
  }

  private async addFilm(currentSport: Sport | undefined): Promise<void> {
    const { YoutubeModalComponent } = await import('./attachment/youtube-modal.component');
    await this.overlays.open({
      component: YoutubeModalComponent,
      componentProps: { currentSport },
      cssClass: 'my-custom-class',
    });
  }
}
