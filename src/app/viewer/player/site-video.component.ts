/*
 * Builds the address of an embedded player and keeps a registry entry in step with what that
 * player reports. Once the frame has loaded, `requestState` asks it for reports; `onMessage` then
 * copies them into `player`, whose `pause` sends a command the other way. The entry is added on
 * construction and removed on destruction.
 */
import {
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { PlayerRegistryService } from '../../core/player-registry.service';
import { readJson } from '../../core/read-json';
import { SETTINGS } from '../../core/settings';
import { onHidden } from './on-hidden';

/** State that YouTube's player sends with `postMessage`. */
interface FrameMessage {
  info?: { playerState?: number; muted?: boolean };
}

const PLAYING = 1;

/** Plays a YouTube video in YouTube's own frame, with its own controls. */
@Component({
  selector: 'app-site-video',
  template: `
    <iframe
      #frame
      title="Video"
      allow="autoplay; encrypted-media; fullscreen; picture-in-picture"
      [src]="address()"
      (load)="requestState()"
    ></iframe>
  `,
  styles: `
    :host {
      display: block;
    }

    iframe {
      display: block;
      width: 100%;
      border: 0;
      aspect-ratio: 16 / 9;
    }
  `,
  host: { '(window:message)': 'onMessage($event)' },
})
export class SiteVideoComponent {
  readonly video = input.required<string>();
  readonly startMuted = input(true);

  private readonly host = inject(SETTINGS).videoFrames;
  private readonly trust = inject(DomSanitizer);
  private readonly frame = viewChild.required<ElementRef<HTMLIFrameElement>>('frame');
  private readonly player = {
    unique: `id${Date.now()}.site`,
    // Assume that it plays until the frame reports its state.
    playing: true,
    muted: true,
    pause: () => this.postMessage({ event: 'command', func: 'pauseVideo', args: '' }),
  };

  protected readonly address = computed(() => {
    // `enablejsapi=1` lets the frame take commands and report its state. `Number` turns the
    // boolean into the 1 or 0 that `mute` expects.
    const options = `autoplay=1&playsinline=1&rel=0&enablejsapi=1&mute=${Number(this.startMuted())}`;
    const origin = encodeURIComponent(location.origin);
    // Angular refuses a plain string as a frame's address. The id is encoded so that it stays one
    // path segment: "../a?b" becomes "..%2Fa%3Fb" and cannot change the path or the options.
    return this.trust.bypassSecurityTrustResourceUrl(
      `${this.host}/embed/${encodeURIComponent(this.video())}?${options}&origin=${origin}`,
    );
  });

  constructor() {
    const players = inject(PlayerRegistryService);
    players.addPlayer(this.player);
    inject(DestroyRef).onDestroy(() => players.removePlayer(this.player));
    // Has to be called during construction, because `onHidden` uses `inject`.
    onHidden(() => this.player.pause());
  }

  /** Asks the frame to report its state from now on. */
  protected requestState(): void {
    this.postMessage({ event: 'listening' });
  }

  private postMessage(message: object): void {
    const page = this.frame().nativeElement.contentWindow;
    page?.postMessage(JSON.stringify(message), this.host);
  }

  protected onMessage({ source, data }: MessageEvent): void {
    // Every message to the window arrives here, also from other frames and extensions; only text
    // from this component's own frame counts.
    if (source !== this.frame().nativeElement.contentWindow || typeof data !== 'string') return;
    const { info } = readMessage(data);
    // A report may carry just one of the two values; the other then keeps its last known state.
    if (info?.playerState !== undefined) this.player.playing = info.playerState === PLAYING;
    if (info?.muted !== undefined) this.player.muted = info.muted;
  }
}

/**
 * The text "null" is valid JSON, and taking `info` out of null would throw, hence the empty
 * object.
 */
const readMessage = (text: string): FrameMessage => readJson<FrameMessage | null>(text) ?? {};
