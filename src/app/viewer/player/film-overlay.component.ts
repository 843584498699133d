/*
 * Shows a film under controls that fade after a few seconds, adding the progress bar, the fading
 * and the registration to what the base class does. The base calls `startControls` and then
 * `register` once, when the first sources arrive. Progress is written straight to the elements,
 * while buttons and fading go through signals. The module-level `last` outlives each component, so
 * a destroyed player can leave its mute state behind in the registry.
 */
import { Component, type ElementRef, input, signal, viewChild } from '@angular/core';
import { type ActivePlayer } from '../../core/player-registry.service';
import { IconComponent } from '../../frame/icon/icon.component';
import { FilmBase } from './film-base';

/** In ms. */
const CONTROLS_STAY = 5000;

/** The last player of this kind, whose sound setting the next film takes over. */
let last: ActivePlayer | undefined;

/**
 * A film with large controls over its picture, which come at a touch and go: for browsers of phones,
 * and for Safari, where films with sound need a press of their own.
 */
@Component({
  selector: 'app-film-overlay',
  imports: [IconComponent],
  template: `
    <figure #frame class="playerWrap" [attr.data-fullscreen]="isFullScreen()">
      <video
        #video
        playsinline
        autoplay
        preload="metadata"
        [attr.crossorigin]="isLent() ? 'anonymous' : null"
        [poster]="poster()"
      >
        @for (source of sources(); track source.src; let last = $last) {
          <source [src]="source.src" [type]="source.type" (error)="sourceFailed(last)" />
        }
      </video>
      <div
        #overlay
        class="controls controlsOverlay"
        data-state="visible"
        [class.hasFocus]="hasFocus()"
      >
        <button
          type="button"
          id="playpause"
          [attr.data-state]="isPlaying() ? 'pause' : 'play'"
          (click)="togglePlay()"
        >
          <app-icon [name]="isPlaying() ? 'fas-pause' : 'fas-play'" />
          <span class="visually-hidden">Play/Pause</span>
        </button>
        <div class="progress">
          <progress #progress id="progress" value="0">
            <span #bar id="progress-bar"></span>
          </progress>
        </div>
        <button
          type="button"
          id="mute"
          [attr.data-state]="isMuted() ? 'unmute' : 'mute'"
          (click)="toggleMuted()"
        >
          <app-icon [name]="isMuted() ? 'fas-volume-slash' : 'fas-volume'" />
          <span class="visually-hidden">Mute/Unmute</span>
        </button>
        @if (canFill()) {
          <button
            type="button"
            id="fs"
            [attr.data-state]="isFullScreen() ? 'cancel-fullscreen' : 'go-fullscreen'"
            (click)="toggleFullScreen(frame)"
          >
            <app-icon [name]="isFullScreen() ? 'far-compress' : 'far-expand'" />
            <span class="visually-hidden">Fullscreen</span>
          </button>
        }
      </div>
    </figure>
  `,
  styleUrl: './film-overlay.component.scss',
})
export class FilmOverlayComponent extends FilmBase {
  /** The sources are expiring ones, which another host serves. */
  readonly isLent = input(false);

  private readonly overlay = viewChild.required<ElementRef<HTMLElement>>('overlay');
  private readonly progress = viewChild.required<ElementRef<HTMLProgressElement>>('progress');
  private readonly bar = viewChild.required<ElementRef<HTMLElement>>('bar');
  protected readonly hasFocus = signal(false);
  private fading: ReturnType<typeof setTimeout> | undefined;

  /** Past the framework: a playing film redraws no view. */
  protected override startControls(video: HTMLVideoElement): void {
    const progress = this.progress().nativeElement;
    const bar = this.bar().nativeElement;
    video.addEventListener('timeupdate', () => {
      const { currentTime, duration } = video;
      // The duration is NaN until the metadata are there; dividing by it would give no usable
      // width.
      if (!duration) return;
      progress.max = duration;
      progress.value = currentTime;
      // Rounded down to whole percents: 30 s of 90 s gives 33%.
      bar.style.width = `${Math.floor((currentTime / duration) * 100)}%`;
    });
    progress.addEventListener('click', ({ offsetX }) => {
      // The share of the bar's width left of the click becomes the same share of the film: 50 px
      // of 200 px in a film of 120 s seeks to 30 s. Without a known duration the target is 0.
      video.currentTime = (offsetX / progress.offsetWidth) * (video.duration || 0);
    });
    // Clicks on the buttons and the progress bar bubble up to here, so using a control also
    // restarts its time on the screen.
    this.overlay().nativeElement.addEventListener('click', () => this.keepControls());
    this.keepControls();
    this.destroyRef.onDestroy(() => clearTimeout(this.fading));
  }

  private keepControls(): void {
    this.hasFocus.set(true);
    // Drops the earlier timer, which would otherwise hide the controls too soon after a second
    // touch.
    clearTimeout(this.fading);
    this.fading = setTimeout(() => this.hasFocus.set(false), CONTROLS_STAY);
  }

  protected override register(player: ActivePlayer): void {
    // Takes out the previous player, or the record a destroyed one left, so that this kind keeps
    // one entry at a time.
    if (last) this.players.removePlayer(last);
    last = player;
    this.players.addPlayer(player);
    this.destroyRef.onDestroy(() => {
      const { unique, muted } = player;
      this.players.removePlayer(player);
      // A newer film has already taken this place, and its own sound setting must not be
      // overwritten by that of the older one.
      if (last !== player) return;
      // `muted` is a plain value here, read once, where the player had a getter on its video. The
      // record counts as not playing and its `pause` does nothing, because its film is gone.
      last = { unique, muted, playing: false, pause: () => undefined };
      this.players.addPlayer(last);
    });
  }
}
