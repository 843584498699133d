/*
 * Shows an advert as one slide among drills. `render` controls it: when it first turns true,
 * `wasSeen` is set and the template creates the advert, which then stays. The slide also passes
 * `render` and its output to `reportSlide`, with the heading and type to report. Closing leads to
 * the folder named in `moreProps`.
 */
import { Component, effect, inject, input, output, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { IconComponent } from '../../ui/icon/icon.component';
import type { MoreProps, SlideRenderedEvent } from '../../viewer/content-item';
import { reportSlide } from '../../viewer/report-slide';
import { CorvaneComponent } from './corvane.component';

/** An advert between the drills of a category. Once seen, its content stays rendered. */
@Component({
  selector: 'app-advert-card',
  imports: [CorvaneComponent, IconComponent],
  host: { '[inert]': '!render()' },
  template: `
    <header>
      <span class="tag">Paid promotion</span>
      @if (moreProps()?.parentFolder) {
        <button type="button" class="bare-button" aria-label="Close" (click)="close()">
          <app-icon name="far-times" />
        </button>
      }
    </header>
    @if (wasSeen()) {
      <app-corvane [inVslider]="true" />
    }
  `,
  styles: `
    :host {
      display: flex;
      height: 100%;
      flex-direction: column;
      background: var(--card);
      overflow-y: auto;
    }

    header {
      display: flex;
      min-height: var(--target);
      flex: none;
      align-items: center;
      justify-content: space-between;
      padding: 0 var(--space-2) 0 var(--space-4);
      border-bottom: 1px solid var(--line);
    }

    .tag {
      padding: 2px var(--space-2);
      border: 1px solid currentcolor;
      border-radius: var(--space-1);
      color: var(--ink-quiet);
      font-size: var(--text-xs);
    }

    app-corvane {
      min-height: 0;
      flex: 1;
    }
  `,
})
export class AdvertCardComponent {
  /**
   * While this is false, the host is inert, so the advert that stays rendered can't be clicked or
   * take the focus.
   */
  readonly render = input(false);
  /**
   * Without a `parentFolder`, the template leaves out the "Close" button, since `close` would have
   * no folder to go to.
   */
  readonly moreProps = input<MoreProps>();
  readonly slideRendered = output<SlideRenderedEvent>();

  private readonly nav = inject(NavController);
  protected readonly wasSeen = signal(false);

  constructor() {
    reportSlide(this.render, this.slideRendered, () => ({
      heading: 'advert',
      contentType: 'Advert',
    }));
    effect(() => {
      // Nothing sets this back to false, so swiping away and returning doesn't build the advert a
      // second time.
      if (this.render()) this.wasSeen.set(true);
    });
  }

  protected close(): void {
    // Goes to the folder by its address with the animation for going back, so it works even if the
    // folder isn't the previous page.
    void this.nav.navigateBack(`/app/${this.moreProps()?.parentFolder}`);
  }
}
