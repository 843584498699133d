import { TryAgainDirective } from '../../ui/directives/try-again.directive';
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
import { IconComponent } from '../../ui/icon/icon.component';
import { setupHtml5Video } from './film-controls';
import type { FilmSource } from './film-sources';

/** Plays a film at once, with a control bar of the app's own. */
@Component({
  selector: 'app-film-player',
  imports: [TryAgainDirective, IconComponent],
  templateUrl: './film-player.component.html',
  styleUrl: './film-player.component.scss',
})
export class FilmPlayerComponent {
  /** The same film in several forms; the first that plays is taken. */
  readonly sources = input.required<readonly FilmSource[]>();
  readonly poster = input<string>();
  readonly aspectRatio = input<string>();
  readonly muted = input(true);
  readonly hasAudio = input(false);
  /** On the web of phones: a film stays at its end, and its sound can always be switched. */
  readonly ownControls = input(false);
  /** The reader wants another try after every source has failed. */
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
    // Back to the still; the next run waits for its reader.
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

  /** Goes on where an earlier source has stopped. */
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
      // Some browsers let a film begin only without its sound.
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

  /** A film would go on sounding without its page. */
  private leave(): void {
    const { video, unique } = this;
    const { muted } = video;
    video.pause();
    video.removeAttribute('src');
    video.load();
    this.registry.removePlayer({ unique });
    // The next film starts with or without sound as this one ended.
    const kept = { unique: 'last film', playing: false, muted, pause: () => undefined };
    this.registry.removePlayer(kept);
    this.registry.addPlayer(kept);
  }
}
