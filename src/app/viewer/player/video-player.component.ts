import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import { fileAddress } from '../../core/http/own-addresses';
import { PlayerRegistryService } from '../../core/player-registry.service';
import { TryAgainDirective } from '../../ui/directives/try-again.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { onHidden } from './on-hidden';
import { setupHtml5Video } from './video-controls';
import type { VideoSource } from './video-sources';

/** Plays a video as soon as it is created, with the app's own controls. */
@Component({
  selector: 'app-video-player',
  imports: [TryAgainDirective, IconComponent],
  templateUrl: './video-player.component.html',
  styleUrl: './video-player.component.scss',
})
export class VideoPlayerComponent {
  /** The same video in several formats. The first that plays is used. */
  readonly sources = input.required<readonly VideoSource[]>();
  readonly poster = input<string>();
  readonly aspectRatio = input<string>();
  readonly muted = input(true);
  /** For phones' browsers, in which the video stays on its last frame. */
  readonly ownControls = input(false);
  /** Emits when the user taps "Try again" after every source has failed. */
  readonly retry = output<void>();

  private readonly registry = inject(PlayerRegistryService);
  private readonly figure = viewChild.required<ElementRef<HTMLElement>>('figure');
  private readonly element = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  private readonly unique = `id${Date.now()}`;

  private readonly playable = computed(() => {
    const probe = document.createElement('video');
    return this.sources().filter(({ type }) => probe.canPlayType(type));
  });
  private readonly tried = linkedSignal({ source: this.playable, computation: () => 0 });
  protected readonly source = computed(() => this.playable()[this.tried()]);
  protected readonly failed = computed(() => this.tried() >= this.playable().length);

  private get video(): HTMLVideoElement {
    return this.element().nativeElement;
  }

  constructor() {
    const leaving = new AbortController();
    inject(DestroyRef).onDestroy(() => {
      leaving.abort();
      this.leave();
    });
    afterNextRender(() => {
      this.video.muted = this.muted();
      setupHtml5Video(this.figure().nativeElement, this.video, () => this.play(), leaving.signal);
      this.listen(leaving.signal);
      this.register();
    });
    afterRenderEffect(() => {
      const source = this.source();
      if (source) this.load(source.src);
    });
    onHidden(() => this.video.pause());
  }

  private listen(signal: AbortSignal): void {
    const { video } = this;
    video.addEventListener('error', () => this.tried.update((count) => count + 1), { signal });
    if (this.ownControls()) return;
    let wasMuted = video.muted;
    video.addEventListener(
      'volumechange',
      () => {
        if (video.muted !== wasMuted) void this.play();
        wasMuted = video.muted;
      },
      { signal },
    );
    // Returns to the poster; the user has to start the video again.
    video.addEventListener('ended', () => video.load(), { signal });
  }

  private register(): void {
    const { video, unique } = this;
    this.registry.addPlayer({
      unique,
      get playing() {
        return !video.paused && !video.ended;
      },
      get muted() {
        return video.muted;
      },
      pause: () => video.pause(),
    });
  }

  /** Loads a source and continues where the previous one stopped. */
  private load(src: string): void {
    const { video } = this;
    const { currentTime } = video;
    video.src = fileAddress(src);
    if (currentTime) video.currentTime = currentTime;
    void this.play();
  }

  private async play(): Promise<void> {
    const { video } = this;
    try {
      await video.play();
    } catch (error) {
      // Some browsers allow autoplay only without sound.
      const isRefused = error instanceof DOMException && error.name === 'NotAllowedError';
      if (!isRefused || video.muted) return;
      video.muted = true;
      await video.play().catch(() => undefined);
    }
  }

  protected again(): void {
    this.tried.set(0);
    this.retry.emit();
  }

  /** Stops the video, which would otherwise keep sounding after the page is gone. */
  private leave(): void {
    const { video, unique } = this;
    const { muted } = video;
    video.pause();
    video.removeAttribute('src');
    video.load();
    this.registry.removePlayer({ unique });
    // Keeps the mute setting for the next video.
    const lastPlayer = { unique: 'last video', playing: false, muted, pause: () => undefined };
    this.registry.removePlayer(lastPlayer);
    this.registry.addPlayer(lastPlayer);
  }
}
