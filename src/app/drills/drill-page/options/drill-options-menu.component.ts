import { Component, computed, inject, input, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { SETTINGS } from '../../../core/settings';
import { IconComponent } from '../../../ui/icon/icon.component';
import { injectClose } from '../../../ui/modal/own-overlay';
import { VideoFileService, type VideoItem } from './video-file.service';

/**
 * The staff's menu for a drill. It closes with "relatedContent" if the user wants new related
 * content.
 */
@Component({
  selector: 'app-drill-options-menu',
  imports: [IconComponent, IonSpinner],
  template: `
    @if (!mp4Only()) {
      <button type="button" (click)="go($event, 'relatedContent')">
        <app-icon name="fas-sync" /> Republish Related
      </button>
    }
    <button type="button" (click)="getFile()">
      @if (loadingFile()) {
        <ion-spinner aria-label="Loading" />
      } @else {
        <app-icon name="fal-cloud-download" />
      }
      Get MP4 File
    </button>
    <a [href]="editor()" target="_blank" rel="noopener">
      <app-icon name="fas-external-link-alt" /> Admin Editor
    </a>
  `,
  styleUrls: ['./staff-menu.scss', '../../../ui/menu-list.scss'],
})
export class DrillOptionsMenuComponent {
  private readonly close = injectClose<string>();
  private readonly videos = inject(VideoFileService);
  private readonly publicSite = inject(SETTINGS).publicSite;

  readonly drill = input.required<VideoItem>();
  readonly mp4Only = input(false);
  protected readonly loadingFile = signal(false);
  protected readonly editor = computed(
    () =>
      `${this.publicSite}/adminapp/EditPractice.do?oldPracticeCode=${encodeURIComponent(this.drill().oldPracticeCode ?? '')}`,
  );

  go(event: Event, key: 'relatedContent'): void {
    event.stopPropagation();
    void this.close(key);
  }

  async getFile(): Promise<void> {
    this.loadingFile.set(true);
    await this.videos.getFile(this.drill());
    this.loadingFile.set(false);
  }
}
