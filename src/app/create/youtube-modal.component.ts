import { Component, computed, inject, input, signal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { accepted } from '../core/http/accepted';
import type { Values } from '../core/http/query';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import { SETTINGS } from '../core/settings';
import type { Sport } from '../core/sports/sport-definition';
import { ToastService } from '../core/toast.service';
import { SectionServices } from '../frame/sections';
import { TextFieldComponent } from '../ui/fields/text-field.component';
import { ModalBarComponent } from '../ui/modal/modal-bar.component';
import { NoticeService } from '../ui/notice.service';
import { isNarrow } from '../ui/screen-width';
import { SiteFilmComponent } from '../viewer/player/site-film.component';
import { filmIn, isWebAddress } from './site-film-address';

/** Turns the address of a film into an item of the user's own folder. */
@Component({
  selector: 'app-youtube-modal',
  imports: [ModalBarComponent, SiteFilmComponent, TextFieldComponent],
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
      }
      @if (film(); as id) {
        <app-site-film [film]="id" />
        <button type="button" class="wide-button main" [disabled]="isSaving()" (click)="save(id)">
          CONTINUE
        </button>
      } @else {
        <img [src]="picture" alt="" />
      }
    </main>
  `,
  styleUrl: './youtube-modal.component.scss',
})
export class YoutubeModalComponent {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly modals = inject(ModalController);
  private readonly nav = inject(NavController);
  private readonly notices = inject(NoticeService);
  private readonly sections = inject(SectionServices);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);
  private readonly stills = inject(SETTINGS).videoStills;

  readonly currentSport = input<Sport>();

  protected readonly youtubeAddress = signal('');
  protected readonly isValid = computed(() => isWebAddress(this.youtubeAddress()));
  protected readonly film = computed(() => filmIn(this.youtubeAddress()));
  protected readonly isSaving = signal(false);
  protected readonly picture = `./assets/gfx/youtube/youtube${isNarrow() ? 'Mobile' : 'Desktop'}.png`;

  protected close(): void {
    void this.modals.dismiss();
  }

  protected async save(film: string): Promise<void> {
    this.isSaving.set(true);
    const request = this.api.postKv<CustomPracticeBean>(
      'drills/SaveCustomPractice.do',
      this.formOf(film),
    );
    const item = await firstValueFrom(request).catch(() => undefined);
    this.isSaving.set(false);
    if (!accepted(item)) {
      void this.toasts.presentToast(this.texts.instant('createMenu.filmNotSaved'));
      return;
    }
    this.notices.show('far-save', 'chalkboard.saved');
    await this.modals.dismiss();
    await this.nav.navigateForward(`/app/folders/${item.sessionFolderId}/${item.customPracticeId}`);
    (await this.sections.get('folders'))?.updateMedia(item);
  }

  private formOf(film: string): Values {
    const { user, userProfile } = this.account.currentUser();
    return {
      width: 300,
      height: 200,
      image: `${this.stills}/vi/${film}/hqdefault.jpg`,
      externalId: JSON.stringify({ youtube: film }),
      sfId: user?.psfId ?? '',
      title: '',
      description: '',
      sportCategoryId: -1,
      ...(userProfile?.userProfileId && { userProfileId: userProfile.userProfileId }),
      cpId: -1,
      privateContent: true,
      sportCodeId: this.currentSport()?.sportCodeId ?? -1,
      customType: 'CHLK',
      forward: 'ajax',
    };
  }
}
