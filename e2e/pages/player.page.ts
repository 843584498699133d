import type { Locator, Page } from '@playwright/test';
import type { OpenApp, OpenOptions } from '../support/test.ts';

/** The player of the drill in view. */
export class PlayerPage {
  readonly page: Page;

  constructor(page: Page) {
    this.page = page;
  }

  static async open(openApp: OpenApp, drill: string, options?: OpenOptions): Promise<PlayerPage> {
    return new PlayerPage(await openApp(`/app/drills/${drill}.jsp`, options));
  }

  /** The player of the slide in view. */
  private shown(part = ''): Locator {
    return this.page.locator(`app-carousel .slide.active app-display-practice ${part}`).first();
  }

  /** Returns how the drill is shown; undefined until something can be seen. */
  async kind(): Promise<string | undefined> {
    const parts = {
      video: '.fakeVideo app-picture:not(:has(app-icon)) img:not(.ground)',
      drawing: 'app-frame-animation svg',
      'older animation': 'app-converted-animation svg',
      still: 'app-drill-thumb.drill-image app-picture:not(:has(app-icon)) img:not(.ground)',
    };
    for (const [kind, part] of Object.entries(parts)) {
      if (await this.shown(part).isVisible()) return kind;
    }
    return undefined;
  }

  button(name: string | RegExp): Locator {
    return this.shown().getByRole('button', { name, exact: true });
  }

  /** Presses the play button on a video or a drawing. */
  play(): Promise<void> {
    return this.button(/^Play(,|$)/).click();
  }

  /** Presses the viewer's Next button, which comes after those inside the slides. */
  next(): Promise<void> {
    return this.page.getByRole('button', { name: 'Next', exact: true }).last().click();
  }

  /** An older animation. */
  animation(): Locator {
    return this.shown('app-converted-animation');
  }

  video(): Locator {
    return this.shown('video');
  }

  /** Starts a video and repeats it, so that it doesn't end before a slow machine has checked it. */
  async playOn(): Promise<void> {
    await this.play();
    await this.video().evaluate((video: HTMLVideoElement) => (video.loop = true));
  }

  /** Returns whether the video is playing and has sound, such as "paused without sound". */
  videoState(): Promise<string> {
    return this.video().evaluate((video: HTMLVideoElement) => {
      const isPlaying = !video.paused && video.currentTime > 0;
      return `${isPlaying ? 'playing' : 'paused'} ${video.muted ? 'without' : 'with'} sound`;
    });
  }

  /** A moving object in the drawing. */
  item(): Locator {
    return this.shown('#i1');
  }
}
