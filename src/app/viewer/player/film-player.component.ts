import { Component, type ElementRef, input, viewChild } from '@angular/core';
import type { ActivePlayer } from '../../core/player-registry.service';
import { IconComponent } from '../../frame/icon/icon.component';
import { clock, FilmBase } from './film-base';

/** A film with one bar of controls at its foot. */
@Component({
  selector: 'app-film-player',
  imports: [IconComponent],
  host: {
    '[class.is-full-screen]': 'isFullScreen()',
    '[style.max-width.px]': 'maxWidth() || null',
  },
  template: `
    <div #frame class="frame" [style.aspect-ratio]="ratio()">
      <video #video playsinline autoplay [poster]="poster()" (click)="togglePlay()">
        @for (source of sources(); track source.src; let last = $last) {
          <source [src]="source.src" [type]="source.type" (error)="sourceFailed(last)" />
        }
      </video>
      <div class="bar">
        <input #seek type="range" min="0" max="1" step="any" value="0" aria-label="Position" />
        <div class="row">
          <button
            type="button"
            class="bare-button"
            [attr.aria-label]="isPlaying() ? 'Pause' : 'Play'"
            (click)="togglePlay()"
          >
            <app-icon [name]="isPlaying() ? 'fas-pause' : 'fas-play'" />
          </button>
          @if (hasAudio()) {
            <button
              type="button"
              class="bare-button"
              [attr.aria-label]="isMuted() ? 'Sound on' : 'Sound off'"
              (click)="toggleMuted()"
            >
              <app-icon [name]="isMuted() ? 'fas-volume-slash' : 'fas-volume'" />
            </button>
          }
          <span #time class="time">00:00 / 00:00</span>
          <button
            type="button"
            class="bare-button end"
            [attr.aria-label]="isFullScreen() ? 'Leave full screen' : 'Full screen'"
            (click)="toggleFullScreen(frame)"
          >
            <app-icon [name]="isFullScreen() ? 'far-compress' : 'far-expand'" />
          </button>
        </div>
      </div>
    </div>
  `,
  styleUrl: './film-player.component.scss',
})
export class FilmPlayerComponent extends FilmBase {
  readonly hasAudio = input(false);
  /** "9:16" and the like; 16:9 when empty. */
  readonly aspect = input('');
  /** In px; 0 for none. */
  readonly maxWidth = input(0);

  private readonly seek = viewChild.required<ElementRef<HTMLInputElement>>('seek');
  private readonly time = viewChild.required<ElementRef<HTMLElement>>('time');

  protected ratio(): string {
    return (this.aspect() || '16:9').replace(':', ' / ');
  }

  /** Past the framework: a playing film redraws no view. */
  protected override startControls(video: HTMLVideoElement): void {
    const seek = this.seek().nativeElement;
    const time = this.time().nativeElement;
    const show = () => {
      const { currentTime, duration } = video;
      const share = currentTime / duration || 0;
      seek.value = String(share);
      seek.style.setProperty('--played', `${share * 100}%`);
      time.textContent = `${clock(currentTime)} / ${clock(duration)}`;
    };
    for (const event of ['timeupdate', 'durationchange', 'seeking']) {
      video.addEventListener(event, show);
    }
    seek.addEventListener('input', () => {
      video.currentTime = Number(seek.value) * (video.duration || 0);
    });
    // Back to the first picture, ready to be played again.
    video.addEventListener('ended', () => {
      video.autoplay = false;
      video.load();
    });
  }

  protected override register(player: ActivePlayer): void {
    this.players.addPlayer(player);
    this.destroyRef.onDestroy(() => this.players.removePlayer(player));
  }
}
