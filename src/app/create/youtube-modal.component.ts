/*
 * Takes a pasted address, shows the video that it leads to and saves it on request. The address is
 * the only input: the error messages, the preview and the button all follow from it through
 * computed signals. `save` passes the video to `VideoSaver`, then updates the folders, closes the
 * dialog and opens the new item. After a failure the dialog stays open for another attempt.
 */
import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { isIosApp } from '../core/device/platform';
import { failureMessage } from '../core/http/send-and-confirm';
import type { Sport } from '../core/sports/sport-definition';
import { ToastService } from '../core/toast.service';
import { SectionServices } from '../frame/sections';
import { TextFieldComponent } from '../ui/fields/text-field.component';
import { ModalBarComponent } from '../ui/modal/modal-bar.component';
import { injectClose } from '../ui/modal/own-overlay';
import { NoticeService } from '../ui/notice.service';
import { isNarrow } from '../ui/screen-width';
import { DisplayPracticeComponent } from '../viewer/player/display-practice.component';
import { SiteVideoComponent } from '../viewer/player/site-video.component';
import { videoIn, isWebAddress } from './site-video-address';
import { VideoSaver } from './video-saver.service';

/** Dialog that saves a YouTube video in the user's own folder. */
@Component({
  selector: 'app-youtube-modal',
  imports: [DisplayPracticeComponent, ModalBarComponent, SiteVideoComponent, TextFieldComponent],
  template: `
    <app-modal-bar heading="Insert YouTube Video" (closed)="close()" />
    <main>
      <app-text-field
        label="Paste video URL from YouTube"
        hint="https://www.youtube.com/watch?v=..."
        [(value)]="youtubeAddress"
      />
      @if (youtubeAddress() && !isValid()) {
        <p class="wrong" role="alert">Website address is not valid</p>
      } @else if (youtubeAddress() && !video()) {
        <p class="wrong" role="alert">There is no YouTube video at this address</p>
      }
      @if (video(); as id) {
        @if (isIosApp) {
          <app-display-practice [youtube]="id" />
        } @else {
          <app-site-video [video]="id" />
        }
        <button type="button" class="wide-button main" [disabled]="isSaving()" (click)="save(id)">
          CONTINUE
        </button>
      } @else {
        <img [src]="picture" alt="" />
      }
    </main>
  `,
  styleUrls: ['./create-dialog.scss', './youtube-modal.component.scss'],
})
export class YoutubeModalComponent {
  private readonly videos = inject(VideoSaver);
  private readonly nav = inject(NavController);
  private readonly notices = inject(NoticeService);
  /**
   * Tells after the save whether the dialog still exists.
   */
  private readonly page = inject(DestroyRef);
  private readonly sections = inject(SectionServices);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  protected readonly close = injectClose();
  /** In the iOS app, YouTube's player can't be embedded. */
  protected readonly isIosApp = isIosApp();

  /**
   * Without a sport the video is saved all the same, with -1 as its sport code.
   */
  readonly currentSport = input<Sport>();

  protected readonly youtubeAddress = signal('');
  /**
   * Only chooses between the two error messages. The preview and the button depend on `video`.
   */
  protected readonly isValid = computed(() => isWebAddress(this.youtubeAddress()));
  /**
   * Undefined until the address contains a video's id. The template then shows a picture instead
   * of the player and the button.
   */
  protected readonly video = computed(() => videoIn(this.youtubeAddress()));
  /**
   * Disables the button during a save, so that a second tap can't start another one.
   */
  protected readonly isSaving = signal(false);
  protected readonly picture = `./assets/gfx/youtube/youtube${isNarrow() ? 'Mobile' : 'Desktop'}.png`;

  /**
   * Gets the id from the template at the time of the tap, so editing the address during the save
   * doesn't change what is saved.
   */
  protected async save(videoId: string): Promise<void> {
    this.isSaving.set(true);
    // The handler turns a rejection into undefined after showing the message, so below, a missing
    // item means that the save failed.
    const item = await this.videos.save(videoId, this.currentSport()).catch((error) => {
      const refused = this.texts.instant('createMenu.filmNotSaved');
      void this.toasts.presentToast(failureMessage(error, refused, 'the video was saved'));
    });
    // Reached after a failure as well, which makes the button usable again.
    this.isSaving.set(false);
    if (!item) return;
    this.notices.show('far-save', 'chalkboard.saved', 1500);
    // Comes before the check below, so that the folders learn of the item even if the dialog is
    // already gone.
    (await this.sections.get('folders'))?.updateMedia(item);
    // Don't open the new item if the user has closed the dialog in the meantime.
    if (this.page.destroyed) return;
    // The dialog has to be gone before the page beneath it changes.
    await this.close();
    await this.nav.navigateForward(`/app/folders/${item.sessionFolderId}/${item.customPracticeId}`);
  }
}
