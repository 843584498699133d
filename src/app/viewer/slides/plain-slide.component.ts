import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  EnvironmentInjector,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { PicturedItem } from '../../core/thumbnail.service';
import { FooterNavService } from '../../frame/footer-nav.service';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import type { ScrollArea } from '../../ui/directives/scroll-vanish.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import type { PicturedPlan } from '../../ui/plan-picture';
import type { PicturedSketch } from '../../ui/sketch-picture';
import type { ContentItem, SlideKind, SlideRenderedEvent } from '../content-item';
import { reportSlide } from '../report-slide';
import { VIEWER_SECTIONS } from '../sections';

interface Titled {
  practiceTitle?: string;
  pracTitle?: string;
  title?: string;
  fullName?: string;
  /** A plan's; markup. */
  shortStory?: string;
  /** A thread's, with the answers to it. */
  question?: Message;
  messages?: Message[];
}

interface Message {
  /** Markup. */
  message: string;
  userAccount?: { fullName?: string };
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

/** The title, picture and texts of an item whose kind has no slide of its own. */
@Component({
  selector: 'app-plain-slide',
  imports: [
    CleanTextPipe,
    DrillThumbComponent,
    IconComponent,
    IonContent,
    SessionThumbComponent,
    SketchThumbComponent,
  ],
  template: `
    @if (stack(); as stack) {
      <button type="button" class="bare-button" aria-label="Close" (click)="stack.pop()">
        <app-icon name="far-times" />
      </button>
    }
    <ion-content [scrollEvents]="true" (ionScroll)="footer.onScroll($event)">
      @if (drill(); as drill) {
        <app-drill-thumb [drill]="drill" />
      } @else if (sketch(); as sketch) {
        <app-sketch-thumb [customPractice]="sketch" />
      }
      <h1 [innerHTML]="title() | cleanText"></h1>
      @for (text of texts(); track $index) {
        <section>
          @if (text.author) {
            <h2>{{ text.author }}</h2>
          }
          <div [innerHTML]="text.markup"></div>
        </section>
      }
      @if (document()) {
        <button type="button" class="wide-button main" (click)="openDocument()">
          Open this document
        </button>
      }
      @if (plan(); as plan) {
        <app-session-thumb [session]="plan" size="a" />
      }
    </ion-content>
  `,
  styles: `
    h1,
    section {
      max-width: var(--measure);
      padding: var(--space-4);
    }

    section {
      padding-top: 0;
    }

    h2 {
      font-size: var(--text-m);
    }

    .wide-button {
      width: auto;
      margin: 0 var(--space-4) var(--space-4);
    }

    /* Narrow windows have a bar above the slide that leads back. */
    .bare-button {
      position: absolute;
      z-index: 1;
      top: var(--space-2);
      right: var(--space-2);
      display: none;
    }

    @media (width >= 768px) {
      h1 {
        padding-right: 60px;
      }

      .bare-button {
        display: flex;
      }
    }

    app-session-thumb {
      --picture-fit: contain;
      --picture-ground: none;

      max-width: var(--measure);
      margin: 0 var(--space-4);
      background: none;
    }
  `,
})
export class PlainSlideComponent {
  readonly item = input.required<ContentItem>();
  readonly render = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();

  private readonly sections = inject(VIEWER_SECTIONS);
  private readonly injector = inject(EnvironmentInjector);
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

  protected readonly plan = computed(() => this.pictured<PicturedPlan>('SESSION'));
  protected readonly texts = computed(() => {
    const { shortStory, question, messages = [] } = (this.item().content ?? {}) as Titled;
    const told = [question, ...messages].flatMap((one) =>
      one ? [{ author: one.userAccount?.fullName, markup: one.message }] : [],
    );
    return shortStory ? [{ author: undefined, markup: shortStory }, ...told] : told;
  });

  /** A file that somebody has uploaded; it is kept like a plan. */
  protected readonly document = computed(() => {
    const plan = this.plan();
    return plan?.fileType?.startsWith('aws-') && plan.resourceLocation ? plan : undefined;
  });

  /** Where the viewer was laid over a page, it leads back there. */
  protected readonly stack = signal<HTMLIonNavElement | null>(null);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => this.stack.set(host.closest('ion-nav')));
    reportSlide(this.render, this.slideRendered, () => ({
      heading: this.title(),
      scrollArea: this.content().nativeElement as ScrollArea,
      contentType: REPORTED[this.item().contentType as SlideKind],
    }));
  }

  protected async openDocument(): Promise<void> {
    const service = await this.sections.documents?.();
    if (service) await this.injector.get(service).openPDF(this.document());
  }

  private pictured<T>(...kinds: SlideKind[]): T | undefined {
    const { contentType, content } = this.item();
    return kinds.includes(contentType as SlideKind) ? (content as T) : undefined;
  }
}
