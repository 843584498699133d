/*
 * Gives a film component its playback, while subclasses supply the controls and the registration.
 * After rendering, an effect passes the sources to `take`, which sets up the video element the
 * first time and only reloads it later. The signals follow the element's own events, so a button
 * acts on the element and the view learns the result from there. A subclass's template must hold
 * an element named `#video`.
 */
import {
  afterRenderEffect,
  computed,
  DestroyRef,
  Directive,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { type ActivePlayer, PlayerRegistryService } from '../../core/player-registry.service';
import type { FilmSource } from './film-sources';

/**
 * Keeps ids apart when two players start within the same millisecond, where `Date.now()` gives the
 * same value.
 */
let count = 0;

interface FullScreenVideo extends HTMLVideoElement {
  /** iPhones show films in full only by this. */
  webkitEnterFullscreen?(): void;
}

/** What every film player does, whatever its controls look like. */
@Directive({
  host: { '(document:fullscreenchange)': 'isFullScreen.set(isInFull())' },
})
export abstract class FilmBase {
  readonly sources = input.required<FilmSource[]>();
  readonly poster = input<string>();
  readonly startMuted = input(true);
  /** None of the sources can be played, or no more. */
  readonly failed = output<void>();

  protected readonly players = inject(PlayerRegistryService);
  protected readonly destroyRef = inject(DestroyRef);
  private readonly element = viewChild.required<ElementRef<FullScreenVideo>>('video');
  protected readonly isPlaying = signal(false);
  protected readonly isMuted = signal(true);
  protected readonly isFullScreen = signal(false);
  protected readonly canFill = computed(
    () => document.fullscreenEnabled || !!this.video.webkitEnterFullscreen,
  );
  private loaded: FilmSource[] | undefined;

  constructor() {
    afterRenderEffect(() => {
      const sources = this.sources();
      // Only `sources` is tracked. Without this, signals read during the start, such as
      // `startMuted`, would run the effect again and reload the film.
      untracked(() => this.take(sources));
    });
  }

  protected get video(): FullScreenVideo {
    return this.element().nativeElement;
  }

  /** The first sources start by themselves; later ones go on from where the film was. */
  private take(sources: FilmSource[]): void {
    const { video, loaded } = this;
    this.loaded = sources;
    if (!loaded) {
      this.start();
      return;
    }
    // Read before `load()`, which sets the position back to 0; the listener restores it once the
    // metadata have arrived.
    const at = video.currentTime;
    video.load();
    video.addEventListener('loadedmetadata', () => (video.currentTime = at), { once: true });
    this.play();
  }

  private start(): void {
    const { video } = this;
    video.muted = this.startMuted();
    this.isMuted.set(video.muted);
    const listen = (name: string, run: () => void) => video.addEventListener(name, run);
    const follow = () => this.isPlaying.set(!video.paused && !video.ended);
    listen('play', follow);
    listen('pause', follow);
    listen('ended', follow);
    listen('volumechange', () => this.isMuted.set(video.muted));
    // Covers errors of the video itself, such as a chosen source that breaks off. A source element
    // that cannot be used fires its own event, which does not bubble; `sourceFailed` is for that.
    listen('error', () => this.failed.emit());
    this.startControls(video);
    this.register({
      unique: `id${Date.now()}.${count++}`,
      get playing() {
        return !video.paused && !video.ended;
      },
      get muted() {
        return video.muted;
      },
      pause: () => video.pause(),
    });
    this.destroyRef.onDestroy(() => video.pause());
    this.play();
  }

  protected abstract startControls(video: HTMLVideoElement): void;
  protected abstract register(player: ActivePlayer): void;

  /** A browser that lets nothing start with sound lets it start without. */
  protected play(): void {
    const { video } = this;
    video.play().catch((error: DOMException) => {
      // Other failures, such as a start interrupted by `load()`, are left alone. A film already
      // muted gets no second try, since sound was not what held it back.
      if (error.name !== 'NotAllowedError' || video.muted) return;
      video.muted = true;
      video.play().catch(() => undefined);
    });
  }

  protected togglePlay(): void {
    if (this.video.paused || this.video.ended) this.play();
    else this.video.pause();
  }

  protected toggleMuted(): void {
    this.video.muted = !this.video.muted;
  }

  /** Browsers may refuse, and say so themselves. */
  protected toggleFullScreen(frame: HTMLElement): void {
    if (document.fullscreenElement) document.exitFullscreen().catch(() => undefined);
    else if (document.fullscreenEnabled) frame.requestFullscreen().catch(() => undefined);
    else this.video.webkitEnterFullscreen?.();
  }

  protected isInFull(): boolean {
    return !!document.fullscreenElement?.contains(this.video);
  }

  /** Only the last source's failure leaves nothing to try. */
  protected sourceFailed(isLast: boolean): void {
    if (isLast) this.failed.emit();
  }
}

export function clock(seconds: number): string {
  // A duration is NaN before the metadata arrive and counts as 0 here. For example, 75.8 becomes
  // 75, then 1 and 15, so "01:15". Hours stay in the minutes: 3725 gives "62:05".
  const whole = Math.floor(seconds || 0);
  const parts = [Math.floor(whole / 60), whole % 60];
  return parts.map((part) => String(part).padStart(2, '0')).join(':');
}
