import {
  ChangeDetectorRef,
  Component,
  computed,
  effect,
  EnvironmentInjector,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
} from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import type { Subscription } from 'rxjs';
import { DateUtilsService } from '../../core/date-utils.service';
import { openInAppBrowser } from '../../core/device/in-app-browser';
import { isIosApp, isNativeApp } from '../../core/device/platform';
import { waitForRetry } from '../../core/load-when-wanted';
import { PlayerRegistryService } from '../../core/player-registry.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { SETTINGS } from '../../core/settings';
import { ThumbnailService } from '../../core/thumbnail.service';
import { sleep } from '../../core/timing';
import { ToastService } from '../../core/toast.service';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { withVersion, sketchPicture } from '../../ui/sketch-picture';
import { type PendingUpload, VIEWER_SECTIONS } from '../sections';
import { ConvertedAnimationComponent } from './converted-animation.component';
import {
  checkCustomPractice,
  checkDrill,
  type PlayedSketch,
  type PlayerDecision,
} from './display-decision';
import { FrameAnimationComponent } from './frame-animation.component';
import { SiteVideoComponent } from './site-video.component';
import {
  type EmbeddableTempUrls,
  VideoAddressesService,
  LIFETIME,
} from './video-addresses.service';
import { VideoPlayerComponent } from './video-player.component';
import { videoSources } from './video-sources';

/** How long a still is shown before its animation is tried again without a reason; ms. */
const HOUR = 3_600_000;
/** A device that is back online needs a moment to get ready; ms. */
const MOMENT = 500;

const YOUTUBE: PlayerDecision = { mode: 'youtube', scale: 0, aspect: '', svgWidth: 200 };

/**
 * Shows a drill or sketch as a still, video or animation. Videos show a cover until they are
 * tapped. What can't be played is shown as a still.
 */
@Component({
  selector: 'app-display-practice',
  imports: [
    ConvertedAnimationComponent,
    DrillThumbComponent,
    VideoPlayerComponent,
    FrameAnimationComponent,
    IconComponent,
    SiteVideoComponent,
    SketchThumbComponent,
  ],
  host: { '(click)': '$event.stopPropagation()' },
  templateUrl: './display-practice.component.html',
  styleUrl: './display-practice.component.scss',
})
export class DisplayPracticeComponent {
  /** Takes precedence over `customPractice`. */
  readonly drill = input<IDrill>();
  readonly customPractice = input<CustomPracticeBean>();
  /** Id of a YouTube video. */
  readonly youtube = input<string>();
  /** Shows portrait videos in a portrait frame. */
  readonly inPortrait = input(false);
  /** Maximum width of the video in px; 0 for no limit. */
  readonly targetWidth = input(0);
  /** Draws a sketch's still as background. */
  readonly isPlayer = input(false);
  /** Lets the user start a swipe of the surrounding carousel here. */
  readonly canSwipe = input(false);
  readonly inDrills = input(false);
  readonly inSessionScroller = input(false);
  /**
   * Shows the processing status of an upload below the item. False where the page shows it itself.
   */
  readonly showsProgress = input(true);
  /** Emits when the user taps the cover or an older animation. */
  readonly clicker = output<true>();

  private readonly dates = inject(DateUtilsService);
  private readonly settings = inject(SETTINGS);
  private readonly platform = inject(Platform);
  private readonly players = inject(PlayerRegistryService);
  private readonly videoAddresses = inject(VideoAddressesService);
  private readonly thumbnails = inject(ThumbnailService);
  private readonly toasts = inject(ToastService);
  private readonly injector = inject(EnvironmentInjector);
  private readonly sections = inject(VIEWER_SECTIONS);
  private readonly changes = inject(ChangeDetectorRef);

  /** Replaced by the finished record once the server has processed the upload. */
  protected readonly sketch = linkedSignal(() => this.customPractice());
  protected readonly decision = computed((): PlayerDecision | undefined => {
    const drill = this.drill();
    const sketch = this.sketch();
    const facts = {
      mediaHost: this.settings.mediaHost,
      inPortrait: this.inPortrait(),
      isSmallPhone: !this.platform.is('desktop') && innerWidth < 480,
    };
    if (drill) return drill.oldPracticeCode ? checkDrill(drill, facts) : undefined;
    if (sketch) return checkCustomPractice(sketch as PlayedSketch, facts);
    const youtube = this.youtube();
    return youtube ? { ...YOUTUBE, youtube } : undefined;
  });
  /**
   * Address of the animation file. For a sketch it changes with each edit, so that the file is
   * loaded again.
   */
  protected readonly drawing = computed(() => {
    const drill = this.drill();
    const sketch = this.sketch();
    return drill ? (drill.svgSource ?? '') : withVersion(sketch?.svgSource ?? '', sketch ?? {});
  });
  /** The picture that was shown before the video, so that nothing flashes while that loads. */
  protected readonly poster = computed(() => {
    const drill = this.drill();
    return drill
      ? this.thumbnails.buildImageUrl(drill)
      : sketchPicture(this.sketch() ?? {}, this.settings);
  });
  private readonly decidedMode = computed(() => this.decision()?.mode ?? 'still');
  /**
   * Id of the shown item, which a fuller record of the same item has, too. A video of the video
   * site gets an id of its own only when its menu is opened.
   */
  private readonly id = computed(
    () =>
      this.drill()?.oldPracticeCode ??
      this.decision()?.youtube ??
      this.customPractice()?.customPracticeId,
  );
  /**
   * Set when playback failed, to show the still instead. A fuller record of the same item doesn't
   * reset it.
   */
  protected readonly isBroken = linkedSignal({
    source: () => `${this.decidedMode()} ${this.id()}`,
    computation: () => false,
  });
  readonly mode = computed(() => (this.isBroken() ? 'still' : this.decidedMode()));

  /** Drills made with the animator are drawn for the width of a phone. */
  protected readonly isSmall = computed(() => {
    const { fileType, pracFileType } = this.drill() ?? {};
    return this.mode() === 'svg' && (fileType || pracFileType) === 'ANIM';
  });

  protected readonly clicked = linkedSignal({ source: this.id, computation: () => false });
  protected readonly muted = signal(true);
  private readonly tempUrls = linkedSignal({
    source: this.id,
    computation: (): EmbeddableTempUrls | undefined => undefined,
  });
  /** When the temporary addresses expire; epoch ms. */
  private expiry = Infinity;
  /** The player starts the video again when this changes. */
  protected readonly sources = computed(() => videoSources(this.tempUrls(), this.decision()?.mp4), {
    equal: (some, others) => JSON.stringify(some) === JSON.stringify(others),
  });
  protected readonly siteStill = computed(
    () =>
      `${this.settings.videoStills}/vi/${encodeURIComponent(this.decision()?.youtube ?? '')}/0.jpg`,
  );
  private readonly pending = signal<PendingUpload | undefined>(undefined);
  /** Processing status of an upload; undefined when it is done. */
  readonly progress = computed(() => {
    const { status } = this.pending() ?? {};
    return status === 'Done' ? undefined : status;
  });

  constructor() {
    effect(() => {
      const { completed, complaint } = this.decision() ?? {};
      untracked(() => {
        // Other components share this record and need the added fields, too.
        Object.assign(this.drill() ?? {}, completed);
        if (complaint) void this.toasts.presentToast(complaint);
      });
    });
    // A signal of its own, so that a fuller record of the open drill doesn't request the addresses
    // again.
    const upload = computed(() => (this.decision()?.isUpload ? this.id() : undefined));
    effect((onCleanup) => {
      if (!upload()) return;
      const request = untracked(() => this.requestAddresses());
      onCleanup(() => request?.unsubscribe());
    });
    effect((onCleanup) => {
      const id = this.customPractice()?.customPracticeId;
      if (id) onCleanup(untracked(() => this.followUpload(id)));
    });
  }

  protected requestAddresses(): Subscription | undefined {
    const item = this.drill() ?? (this.sketch() as PlayedSketch | undefined);
    if (!item || !this.decision()?.isUpload) return undefined;
    this.expiry = Date.now() + LIFETIME * 60_000;
    return this.videoAddresses.getEmbedableTempUrlForSketch(item).subscribe({
      next: (addresses) => this.tempUrls.set(addresses ?? undefined),
      error: () => this.tempUrls.set(undefined),
    });
  }

  /** Shows the still until the device is back online or the user presses a "Try again". */
  protected async showStill(): Promise<void> {
    this.isBroken.set(true);
    await waitForRetry(HOUR);
    await sleep(MOMENT);
    this.isBroken.set(false);
  }

  private followUpload(id: number): () => void {
    let following: Subscription | undefined;
    let isOver = false;
    void this.sections.pendingUploads?.().then((type) => {
      if (isOver) return;
      following = this.injector
        .get(type)
        .getPendingSketch(id)
        ?.subscribe((entry) => {
          this.pending.set(entry);
          if (entry?.status === 'Done' && entry.sketch) this.takeFinished(entry.sketch);
        });
    });
    return () => {
      isOver = true;
      following?.unsubscribe();
    };
  }

  /**
   * Shows the finished upload, unless the user has already started the video, or the item was
   * changed since.
   */
  private takeFinished(sketch: CustomPracticeBean): void {
    const changed = this.dates.convertStringDate(this.customPractice()?.modified);
    if (this.clicked() || changed > this.dates.convertStringDate(sketch.modified)) return;
    this.sketch.set(sketch);
    this.requestAddresses();
  }

  /** Renders the player at once, because browsers allow sound only while they handle the tap. */
  protected clickedIt(event: Event): void {
    event.stopPropagation();
    this.clicker.emit(true);
    const { youtube } = this.decision() ?? {};
    if (youtube && isIosApp()) return this.playOutside(youtube);
    if (Date.now() > this.expiry) this.renewAddresses();
    this.muted.set(this.players.lastPlayerMuted());
    this.clicked.set(true);
    this.changes.detectChanges();
  }

  /** New addresses start a video again, so the plain file is played instead if there is one. */
  private renewAddresses(): void {
    if (this.decision()?.mp4) this.tempUrls.set(undefined);
    else this.requestAddresses();
  }

  /**
   * YouTube plays only in pages with a web address, which those of the iPhone app don't have. So the
   * video opens over the app.
   */
  private playOutside(videoId: string): void {
    const address = `https://www.youtube.com/watch?v=${encodeURIComponent(videoId)}`;
    openInAppBrowser(address, '#1c1d26', () => undefined).catch(
      () => void this.toasts.presentToast('This video could not be opened'),
    );
  }

  /** True in phones' browsers, and in Safari for videos with sound. */
  protected hasOwnControls(): boolean {
    if (isNativeApp()) return false;
    const { userAgent } = navigator;
    const isSafari = /Safari/.test(userAgent) && !/Chrome|Edge\//.test(userAgent);
    return !this.platform.is('desktop') || (isSafari && !!this.decision()?.hasAudio);
  }
}
