import { Component, computed, ElementRef, inject, input, output, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { PicturedItem } from '../../core/thumbnail.service';
import { FooterNavService } from '../../frame/footer-nav.service';
import { DrillThumbComponent } from '../../frame/shared/components/drill-thumb.component';
import { SketchThumbComponent } from '../../frame/shared/components/sketch-thumb.component';
import type { ScrollArea } from '../../frame/shared/directives/scroll-vanish.directive';
import { CleanTextPipe } from '../../frame/shared/pipes/clean-text.pipe';
import type { PicturedSketch } from '../../frame/shared/sketch-picture';
import type { ContentItem, SlideKind, SlideRenderedEvent } from '../content-item';
import { reportSlide } from '../report-slide';

interface Titled {
  practiceTitle?: string;
  pracTitle?: string;
  title?: string;
  fullName?: string;
}

const REPORTED: Record<SlideKind, SlideRenderedEvent['contentType']> = {
  DRILL: 'drill',
  QUESTION: 'answer',
  COMMUNITY_DRILL: 'community',
  SKETCH: 'community',
  SESSION: 'session',
  SOW: 'sow',
  USER: 'profile',
  Advert: 'Advert',
};

/** The title and picture of an item whose kind has no slide of its own. */
@Component({
  selector: 'app-plain-slide',
  imports: [CleanTextPipe, DrillThumbComponent, IonContent, SketchThumbComponent],
  template: `
    <ion-content [scrollEvents]="true" (ionScroll)="footer.onScroll($event)">
      @if (drill(); as drill) {
        <app-drill-thumb [drill]="drill" />
      } @else if (sketch(); as sketch) {
        <app-sketch-thumb [customPractice]="sketch" />
      }
      <h1 [innerHTML]="title() | cleanText"></h1>
    </ion-content>
  `,
  styles: `
    h1 {
      padding: var(--space-4);
    }
  `,
})
export class PlainSlideComponent {
  readonly item = input.required<ContentItem>();
  readonly render = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();

  protected readonly footer = inject(FooterNavService);
  private readonly content = viewChild.required(IonContent, { read: ElementRef });
  protected readonly title = computed(() => {
    const { practiceTitle, pracTitle, title, fullName } = (this.item().content ?? {}) as Titled;
    return practiceTitle || pracTitle || title || fullName || '';
  });
  protected readonly drill = computed(() => this.pictured<PicturedItem>('DRILL'));
  protected readonly sketch = computed(() =>
    this.pictured<PicturedSketch>('SKETCH', 'COMMUNITY_DRILL'),
  );

  constructor() {
    reportSlide(this.render, this.slideRendered, () => ({
      heading: this.title(),
      scrollArea: this.content().nativeElement as ScrollArea,
      contentType: REPORTED[this.item().contentType as SlideKind],
    }));
  }

  private pictured<T>(...kinds: SlideKind[]): T | undefined {
    const { contentType, content } = this.item();
    return kinds.includes(contentType as SlideKind) ? (content as T) : undefined;
  }
}
