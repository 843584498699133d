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
import { isNativeApp } from '../../core/device/platform';
import { PlayerRegistryService } from '../../core/player-registry.service';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import type { IDrill } from '../../core/records/drill';
import { IconComponent } from '../../ui/icon/icon.component';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { asOf } from '../../ui/sketch-picture';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { type PendingUpload, VIEWER_SECTIONS } from '../sections';
import { ConvertedAnimationComponent } from './converted-animation.component';
import {
  checkCustomPractice,
  checkDrill,
  type PlayedSketch,
  type PlayerDecision,
} from './display-decision';
import { type EmbeddableTempUrls, FilmAddressesService } from './film-addresses.service';
import { FilmPlayerComponent } from './film-player.component';
import { filmSources } from './film-sources';
import { FrameAnimationComponent } from './frame-animation.component';
import { SiteFilmComponent } from './site-film.component';

const YOUTUBE: PlayerDecision = { mode: 'youtube', scale: 0, aspect: '', svgWidth: 200 };

/**
 * Shows a drill or sketch as what it is: a still, a film or an animation. Films wait behind a cover
 * until they are tapped. What can't be played shows its still.
 */
@Component({
  selector: 'app-display-practice',
  imports: [
    ConvertedAnimationComponent,
    DrillThumbComponent,
    FilmPlayerComponent,
    FrameAnimationComponent,
    IconComponent,
    SiteFilmComponent,
    SketchThumbComponent,
  ],
  host: { '(click)': '$event.stopPropagation()' },
  templateUrl: './display-practice.component.html',
  styleUrl: './display-practice.component.scss',
})
export class DisplayPracticeComponent {
  /** Goes before `customPractice`. */
  readonly drill = input<IDrill>();
  readonly customPractice = input<CustomPracticeBean>();
  /** The id of a film of the video site. */
  readonly youtube = input<string>();
  /** Upright films get an upright frame. */
  readonly inPortrait = input(false);
  /** The film's greatest width in px; 0 for none. */
  readonly targetWidth = input(0);
  /** Draws a sketch's still as background. */
  readonly isPlayer = input(false);
  /** Lets a swipe of a surrounding carousel start here. */
  readonly canSwipe = input(false);
  readonly inDrills = input(false);
  readonly inSessionScroller = input(false);
  /** Tells below the item how far the server is with an upload; otherwise its page does. */
  readonly showsProgress = input(true);
  /** The cover or an older animation was tapped. */
  readonly clicker = output<true>();

  private readonly settings = inject(SETTINGS);
  private readonly platform = inject(Platform);
  private readonly players = inject(PlayerRegistryService);
  private readonly lender = inject(FilmAddressesService);
  private readonly toasts = inject(ToastService);
  private readonly injector = inject(EnvironmentInjector);
  private readonly sections = inject(VIEWER_SECTIONS);
  private readonly changes = inject(ChangeDetectorRef);

  /** The sketch with what the server has made of it since. */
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
  /** The file with the moving items; that of an edited item is read anew. */
  protected readonly drawing = computed(() => {
    const drill = this.drill();
    const sketch = this.sketch();
    return drill ? (drill.svgSource ?? '') : asOf(sketch?.svgSource ?? '', sketch ?? {});
  });
  private readonly decidedMode = computed(() => this.decision()?.mode ?? 'still');
  /** What could not be played is a still from then on, also when a fuller record of it comes. */
  protected readonly isBroken = linkedSignal({
    source: this.decidedMode,
    computation: () => false,
  });
  readonly mode = computed(() => (this.isBroken() ? 'still' : this.decidedMode()));

  /** The animator's drills are drawn for the width of a phone. */
  protected readonly isSmall = computed(() => {
    const { fileType, pracFileType } = this.drill() ?? {};
    return this.mode() === 'svg' && (fileType || pracFileType) === 'ANIM';
  });

  protected readonly clicked = signal(false);
  protected readonly muted = signal(true);
  private readonly lent = signal<EmbeddableTempUrls | undefined>(undefined);
  protected readonly sources = computed(() => filmSources(this.lent(), this.decision()?.mp4));
  protected readonly siteStill = computed(
    () =>
      `${this.settings.videoStills}/vi/${encodeURIComponent(this.decision()?.youtube ?? '')}/0.jpg`,
  );
  private readonly pending = signal<PendingUpload | undefined>(undefined);
  /** What the server still does with an upload; nothing when it is done. */
  readonly progress = computed(() => {
    const { status } = this.pending() ?? {};
    return status === 'Done' ? undefined : status;
  });

  constructor() {
    effect(() => {
      const { completed, complaint } = this.decision() ?? {};
      untracked(() => {
        // The record is shared: its other readers take the completed fields from it.
        Object.assign(this.drill() ?? {}, completed);
        if (complaint) void this.toasts.presentToast(complaint);
      });
    });
    // Once, although the record of an open drill is replaced by a fuller one.
    const isUpload = computed(() => !!this.decision()?.isUpload);
    effect(() => {
      if (isUpload()) untracked(() => this.lend());
    });
    effect((onCleanup) => {
      const id = this.customPractice()?.customPracticeId;
      if (id) onCleanup(untracked(() => this.followUpload(id)));
    });
  }

  protected lend(): void {
    const item = this.drill() ?? (this.sketch() as PlayedSketch | undefined);
    if (!item || !this.decision()?.isUpload) return;
    this.lender.getEmbedableTempUrlForSketch(item).subscribe({
      next: (addresses) => this.lent.set(addresses ?? undefined),
      error: () => this.lent.set(undefined),
    });
  }

  private followUpload(id: number): () => void {
    let following: Subscription | undefined;
    let isOver = false;
    void this.sections.uploads?.().then((type) => {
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

  /** A film that plays already goes on as it is. */
  private takeFinished(sketch: CustomPracticeBean): void {
    if (this.clicked()) return;
    this.sketch.set(sketch);
    this.lend();
  }

  /** Shown at once: browsers let sound start only while they still handle the tap. */
  protected clickedIt(event: Event): void {
    event.stopPropagation();
    this.clicker.emit(true);
    this.muted.set(this.players.lastPlayerMuted());
    this.clicked.set(true);
    this.changes.detectChanges();
  }

  /** On phones' browsers, and for sound in Safari. */
  protected hasOwnControls(): boolean {
    if (isNativeApp()) return false;
    const { userAgent } = navigator;
    const isSafari = /Safari/.test(userAgent) && !/Chrome|Edge\//.test(userAgent);
    return !this.platform.is('desktop') || (isSafari && !!this.decision()?.hasAudio);
  }
}
