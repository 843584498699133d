/*
 * Shows a picture button and replaces it by an iframe once tapped, so the player's page isn't
 * requested before. `isOpen` selects between the two and falls back to the picture for another
 * film. From creation to destruction the component is also listed in the shared player registry,
 * whose `pause` call is passed into the frame as a posted message.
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
import type { HelpFilm } from '../lists/question-lists';

/** A film of the help centre. A tap on its picture loads the film host's player. */
@Component({
  selector: 'app-help-film',
  template: `
    @if (isOpen()) {
      <iframe
        #frame
        title="Film"
        allow="autoplay; fullscreen; picture-in-picture"
        [src]="address()"
      ></iframe>
    } @else {
      <button
        type="button"
        aria-label="Play the film"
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
export class HelpFilmComponent {
  /**
   * Serves both as the start of the frame's address and as the target origin of messages, so it
   * must be an absolute URL. A trailing slash would be doubled in the address.
   */
  private readonly host = inject(SETTINGS).helpFilms;
  private readonly trust = inject(DomSanitizer);
  private readonly frame = viewChild<ElementRef<HTMLIFrameElement>>('frame');

  readonly film = input.required<HelpFilm>();
  /**
   * Depends on the id, not the object: a new `film` object with the same `vimeoId` doesn't close a
   * running player.
   */
  private readonly number = computed(() => this.film().vimeoId);
  /** Goes back to the picture when the film changes. */
  protected readonly isOpen = linkedSignal({ source: this.number, computation: () => false });
  protected readonly picture = computed(() => backgroundOf(this.film()));
  /**
   * Angular refuses a plain string as an iframe's `src`. Encoding keeps the id within one path
   * segment: "a/b" becomes "a%2Fb".
   */
  protected readonly address = computed(() =>
    this.trust.bypassSecurityTrustResourceUrl(
      `${this.host}/video/${encodeURIComponent(this.number())}?autoplay=1&playsinline=1`,
    ),
  );

  constructor() {
    const players = inject(PlayerRegistryService);
    const player = {
      unique: `help${Date.now()}`,
      // The frame doesn't report whether it plays. Pausing a paused film does no harm.
      playing: true,
      muted: false,
      // Looks the frame up at each call, because it exists only while `isOpen` is true. Before
      // that, nothing is sent.
      pause: () => {
        const page = this.frame()?.nativeElement.contentWindow;
        page?.postMessage(JSON.stringify({ method: 'pause' }), this.host);
      },
    };
    players.addPlayer(player);
    // Without this the registry would keep a player whose component is gone.
    inject(DestroyRef).onDestroy(() => players.removePlayer(player));
  }
}
