import { NgTemplateOutlet } from '@angular/common';
import { Component, effect, inject, input, output, untracked } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { detailStack } from '../../ui/detail-stack';
import { IconComponent } from '../../ui/icon/icon.component';
import type { SlideRenderedEvent } from '../../viewer/content-item';
import { plainLine } from '../cards/card-texts';
import { HomeViewerService } from '../home-viewer.service';
import type { WeekSession } from '../week-sessions.service';

/** The sessions of the week: a row of cards in the feed, or a slide of the content viewer. */
@Component({
  selector: 'app-session-item',
  imports: [
    CardSliderComponent,
    IconComponent,
    NgTemplateOutlet,
    RouterLink,
    SessionThumbComponent,
    StarRowComponent,
    TranslatePipe,
  ],
  templateUrl: './session-item.component.html',
  styleUrl: './session-item.component.scss',
  host: { '[class.page]': 'inVScroller()' },
})
export class SessionItemComponent {
  private readonly viewer = inject(HomeViewerService);
  private readonly texts = inject(TranslateService);

  readonly sessions = input<readonly WeekSession[]>([]);
  /** Whether this slide is in view. */
  readonly render = input(true);
  readonly inVScroller = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();
  readonly openSession = output<number>();

  constructor() {
    effect((onCleanup) => {
      if (!this.render() || !this.inVScroller()) return;
      const report = setTimeout(() => untracked(() => this.reportSlide()), 300);
      onCleanup(() => clearTimeout(report));
    });
  }

  private reportSlide(): void {
    const heading = this.texts.instant('newsfeed.sessionsHeading');
    this.slideRendered.emit({ heading, contentType: 'sow' });
  }

  protected plain(session: WeekSession): string {
    return plainLine(session.shortStory);
  }

  protected open(event: Event, index: number): void {
    event.stopPropagation();
    if (!this.inVScroller()) {
      this.openSession.emit(index);
      return;
    }
    const content = this.sessions().map((one) => ({ contentType: 'SESSION', content: one }));
    void this.viewer.open({ content, initialIndex: index, moreProps: { isSOW: true } }, '', true);
  }

  protected onCloseNewsfeed(): void {
    void detailStack('newsfeedNav')?.popToRoot();
  }
}
