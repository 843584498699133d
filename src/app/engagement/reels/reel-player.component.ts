import {
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
  type OnInit,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import { joinUrl } from '../../core/http/addresses';
import { SETTINGS } from '../../core/settings';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PromptScheduler } from '../../ui/modal/prompt-scheduler.service';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { GetThumbPipe } from './get-thumb.pipe';
import { ReelCalls } from './reel-calls.service';
import { BUILT_IN, orderReels, type ReelItem, reelsIn } from './reel-item';
import { ReelPlayerService } from './reel-player.service';
import { ReelSliderComponent } from './reel-slider.component';

/** Time until the first reel starts by itself, in ms. */
const AUTO_PLAY = 3000;
/** Minimum window width for reels that lie side by side while they play, in px. */
const DESKTOP = 800;

/**
 * Shows posters of reels, as a strip or one at a time. A press on one plays the reels in
 * fullscreen. With `sleepingAdvert`, it shows nothing and plays a reel only when an interrupting
 * advert is requested.
 */
@Component({
  selector: 'lib-reel-player',
  imports: [CardSliderComponent, CleanTextPipe, GetThumbPipe, ReelSliderComponent],
  templateUrl: './reel-player.component.html',
  styleUrl: './reel-player.component.scss',
})
export class ReelPlayerComponent implements OnInit {
  readonly format = input<'inline' | 'advert'>('inline');
  readonly advert = input(false);
  readonly autoPlay = input(false);
  readonly noHeader = input(false);
  /** Ids of reels that the user has already watched. */
  readonly watchedCorvaneReels = input<string[]>();
  readonly sleepingAdvert = input(false);
  readonly watched = output<ReelItem>();
  readonly shareThis = output<ReelItem>();

  private readonly calls = inject(ReelCalls);
  private readonly destroyRef = inject(DestroyRef);
  private readonly prompts = inject(PromptScheduler);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly interstitials = inject(ReelPlayerService);
  private readonly overlays = inject(OverlayService);
  protected readonly joinUrl = joinUrl;
  protected readonly mediaHost = inject(SETTINGS).mediaHost;
  private readonly slider = viewChild(ReelSliderComponent);

  protected readonly data = signal<ReelItem[]>([]);
  private readonly muted = signal(true);
  private readonly recordedToday = new Set<number>();
  private readonly desktopModal = innerWidth > DESKTOP;
  private timer: ReturnType<typeof setTimeout> | undefined;

  ngOnInit(): void {
    this.destroyRef.onDestroy(() => clearTimeout(this.timer));
    void this.loadData();
  }

  private async loadData(): Promise<void> {
    const reels = reelsIn(await this.calls.list());
    if (this.destroyRef.destroyed) return;
    const isAdvert = this.advert() || this.sleepingAdvert();
    const shown = orderReels(reels, isAdvert, this.watchedCorvaneReels());
    this.data.set(shown.length ? shown : orderReels(BUILT_IN, isAdvert));
    if (this.autoPlay()) this.timer = setTimeout(() => void this.playAlone(), AUTO_PLAY);
    if (!this.sleepingAdvert()) return;
    this.interstitials.showInterstitialBehaviour
      .pipe(filter(Boolean), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.open(0));
  }

  /** Starts the first reel, unless the user has moved on to another reel or page. */
  private async playAlone(): Promise<void> {
    const isAway = !this.host.checkVisibility() || !!this.host.closest('.ion-page-hidden');
    if (!isAway && !this.slider()?.position()) {
      // Ignore the list of recent plans, which may be open for a moment.
      await this.prompts.show(() => this.open(0), 'glimpse');
    }
  }

  protected async open(start: number): Promise<void> {
    const { ReelModalComponent } = await import('./reel-modal.component');
    const isAsleep = this.sleepingAdvert();
    const { data } = await this.overlays.open<ReelItem>({
      component: ReelModalComponent,
      componentProps: {
        data: this.data(),
        start,
        isUpright: !this.desktopModal && this.format() === 'inline',
        advert: this.advert() || isAsleep,
        sleepingAdvert: isAsleep,
        muted: this.muted,
        watched: (item: ReelItem) => this.recordOnce(item),
      },
      cssClass: 'reelAdvert',
      backdropDismiss: !isAsleep,
      htmlAttributes: { 'aria-label': 'Reels' },
    });
    this.interstitials.showInterstitialBehaviour.next(false);
    if (data) this.shareThis.emit(data);
  }

  private recordOnce(item: ReelItem): void {
    if (this.recordedToday.has(item.customPracticeId)) return;
    this.recordedToday.add(item.customPracticeId);
    this.watched.emit(item);
  }
}
