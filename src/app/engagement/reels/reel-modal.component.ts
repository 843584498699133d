import {
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
  type WritableSignal,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { Platform } from '@ionic/angular/platform';
import { ENVIRONMENT } from '../../core/environment';
import { joinUrl } from '../../core/http/addresses';
import { SETTINGS } from '../../core/settings';
import { sleep } from '../../core/timing';
import { chatAppLink } from '../../frame/menus/side-menu/chat-app-link';
import { TryAgainDirective } from '../../ui/directives/try-again.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { videoAddresses, ReelCalls } from './reel-calls.service';
import type { ReelItem } from './reel-item';
import { ReelSliderComponent } from './reel-slider.component';

/** Time after which the caption fades out, in ms. */
const READ = 3000;
/** How long the hint at further reels delays the first one, in ms. */
const BOUNCE = 2000;
/** How long an interrupting advert can't be closed, in seconds. */
const COUNT_DOWN = 10;

/** Plays reels one after the other in fullscreen, muted at first. */
@Component({
  selector: 'app-reel-modal',
  imports: [CleanTextPipe, IconComponent, IonSpinner, ReelSliderComponent, TryAgainDirective],
  templateUrl: './reel-modal.component.html',
  styleUrl: './reel-modal.component.scss',
  host: { '[class.upright]': 'isUpright()' },
})
export class ReelModalComponent {
  readonly data = input.required<readonly ReelItem[]>();
  readonly start = input(0);
  readonly isUpright = input(false);
  readonly advert = input(false);
  readonly sleepingAdvert = input(false);
  /**
   * Provided by the component that opened the dialog, so that the setting is kept for the next
   * reel.
   */
  readonly muted = input.required<WritableSignal<boolean>>();
  /** Called when the user has watched half of a reel, and at its end. */
  readonly watched = input<(item: ReelItem) => void>();

  private readonly calls = inject(ReelCalls);
  private readonly settings = inject(SETTINGS);
  private readonly platform = inject(Platform);
  protected readonly close = injectClose<ReelItem | undefined>();
  protected readonly isCorvane = inject(ENVIRONMENT).appName === 'corvane';
  protected readonly appLink = chatAppLink(this.settings);
  protected readonly joinUrl = joinUrl;
  protected readonly mediaHost = this.settings.mediaHost;
  protected readonly logo = `${this.settings.chatProduct}/cweb/21/img/reelsLogo.png`;

  private readonly slider = viewChild(ReelSliderComponent);
  private readonly video = viewChild<ElementRef<HTMLVideoElement>>('video');
  /** Renders the slides after the dialog has opened, when its size is final. */
  protected readonly isReady = signal(false);
  protected readonly active = signal<ReelItem | undefined>(undefined);
  /** Addresses of the active reel's video, in the order in which they are tried. */
  protected readonly sources = signal<string[]>([]);
  protected readonly bufferingDetected = signal(true);
  protected readonly isMissing = signal(false);
  /** Whether the browser plays videos only after a press, as in a phone's low power mode. */
  protected readonly needsPress = signal(false);
  protected readonly fadeText = signal(false);
  /** Moves the first reel as a hint that more follow below. */
  protected readonly bounce = signal(false);
  /**
   * Seconds until the advert can be closed. Set from the start, so that it can't be closed before
   * the countdown runs.
   */
  protected readonly timeRemaining = linkedSignal((): number =>
    this.sleepingAdvert() ? COUNT_DOWN : 0,
  );
  protected readonly isLocked = computed(() => this.timeRemaining() > 0);
  private fading: ReturnType<typeof setTimeout> | undefined;
  private counting: ReturnType<typeof setInterval> | undefined;

  constructor() {
    effect(() => {
      const video = this.video()?.nativeElement;
      if (video) untracked(() => void this.play(video));
    });
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(this.fading);
      clearInterval(this.counting);
    });
  }

  ionViewDidEnter(): void {
    this.isReady.set(true);
    const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
    this.bounce.set(this.isUpright() && !isStill);
    if (this.sleepingAdvert()) this.doCountDown();
  }

  private doCountDown(): void {
    const end = Date.now() + COUNT_DOWN * 1000;
    this.counting = setInterval(() => {
      this.timeRemaining.set(Math.max(0, Math.ceil((end - Date.now()) / 1000)));
      if (!this.isLocked()) clearInterval(this.counting);
    }, 50);
  }

  /** Called when a slide has stopped in the middle. Loads the addresses of its video. */
  protected async show(position: number): Promise<void> {
    const item = this.data()[position];
    clearTimeout(this.fading);
    this.fadeText.set(false);
    this.isMissing.set(false);
    this.needsPress.set(false);
    this.bufferingDetected.set(true);
    this.sources.set([]);
    this.active.set(item);
    const video = await this.calls.video(item);
    if (this.active() !== item) return;
    this.isMissing.set(!video);
    this.sources.set(video ? videoAddresses(video) : []);
  }

  private async play(video: HTMLVideoElement): Promise<void> {
    // Browsers block autoplay with sound and check only this property, not the attribute.
    video.muted = this.muted()();
    if (this.bounce()) await sleep(BOUNCE);
    if (!video.isConnected) return;
    this.tryToPlay();
    this.fading = setTimeout(() => this.fadeText.set(this.advert()), READ);
  }

  protected tryToPlay(): void {
    const video = this.video()?.nativeElement;
    this.needsPress.set(false);
    video?.play().catch(({ name }) => {
      if (name !== 'NotAllowedError' || !video.isConnected) return;
      this.needsPress.set(true);
      this.bufferingDetected.set(false);
    });
  }

  /** Called when no source could be played. The next try requests new addresses. */
  protected onSourceError(item: ReelItem): void {
    this.calls.forget(item);
    this.isMissing.set(true);
  }

  protected noteProgress(video: HTMLVideoElement, item: ReelItem): void {
    const half = video.duration / 2;
    if (video.currentTime > half && video.currentTime < half + 1) this.watched()?.(item);
  }

  protected onEnded(item: ReelItem, video: HTMLVideoElement): void {
    this.watched()?.(item);
    if (!this.platform.is('desktop')) this.muted().set(true);
    if (this.data().length > 1) this.slider()?.move(1);
    else void this.play(video);
  }

  protected toggleMuted(): void {
    this.muted().update((isMuted) => !isMuted);
    const video = this.video()?.nativeElement;
    if (video) video.muted = this.muted()();
  }
}
