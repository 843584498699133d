/*
 * Starts as a picture button and puts an iframe in its place at the first tap, which delays the
 * request for the player's page until then. The video's id drives both the frame's address and the
 * return to the picture. An entry in the shared player registry, made in the constructor and
 * removed on destruction, lets other code pause the video through a message to the frame.
 */
import {
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { PlayerRegistryService } from '../../core/player-registry.service';
import { SETTINGS } from '../../core/settings';
import { backgroundOf } from '../answer-thread';
import type { HelpVideo } from '../lists/question-lists';

/** A video of the help centre. A tap on its picture loads the video host's player. */
@Component({
  selector: 'app-help-video',
  template: `
    @if (isOpen()) {
      <iframe
        #frame
        title="Video"
        allow="autoplay; fullscreen; picture-in-picture"
        [src]="address()"
      ></iframe>
    } @else {
      <button
        type="button"
        aria-label="Play the video"
        [style.background-image]="picture()"
        (click)="isOpen.set(true)"
      >
        <img src="./assets/gfx/icon-play2.svg" alt="" />
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
      width: 100%;
      max-width: 480px;
      border-radius: var(--corner);
      aspect-ratio: 16 / 9;
    }

    button,
    iframe {
      display: block;
      width: 100%;
      height: 100%;
      border: 0;
      background: var(--bar) center / cover;
    }

    button {
    }

    img {
      width: 56px;
      height: 56px;
    }
  `,
})
export class HelpVideoComponent {
  private readonly host = inject(SETTINGS).helpFilms;
  private readonly trust = inject(DomSanitizer);
  /**
   * Undefined while the picture is shown, since the iframe is in the other branch of the template.
   */
  private readonly frame = viewChild<ElementRef<HTMLIFrameElement>>('frame');

  readonly video = input.required<HelpVideo>();
  /**
   * A computed id lets `isOpen` ignore a new `video` object that has the same `vimeoId`, so
   * playback goes on.
   */
  private readonly number = computed(() => this.video().vimeoId);
  /** Goes back to the picture when the video changes. */
  protected readonly isOpen = linkedSignal({ source: this.number, computation: () => false });
  protected readonly picture = computed(() => backgroundOf(this.video()));
  /**
   * The bypass call returns a new wrapper object each time. Being computed, the value stays the
   * same object until the id changes; a fresh one at each check would load the frame again.
   */
  protected readonly address = computed(() =>
    this.trust.bypassSecurityTrustResourceUrl(
      `${this.host}/video/${encodeURIComponent(this.number())}?autoplay=1&playsinline=1`,
    ),
  );

  constructor() {
    const players = inject(PlayerRegistryService);
    // One object is used for adding and removing, so it is kept in a constant.
    const player = {
      unique: `help${Date.now()}`,
      // The frame doesn't report whether it plays. Pausing a paused video does no harm.
      playing: true,
      muted: false,
      pause: () => {
        const page = this.frame()?.nativeElement.contentWindow;
        // The browser delivers the message only if the frame's page has the origin of `host`;
        // otherwise it drops it.
        page?.postMessage(JSON.stringify({ method: 'pause' }), this.host);
      },
    };
    players.addPlayer(player);
    inject(DestroyRef).onDestroy(() => players.removePlayer(player));
  }
}
