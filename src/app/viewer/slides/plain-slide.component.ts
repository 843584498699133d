import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { FooterNavService } from '../../frame/footer-nav.service';
import type { ScrollArea } from '../../ui/directives/scroll-vanish.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import type { ContentItem, SlideKind, SlideRenderedEvent } from '../content-item';
import { reportSlide } from '../report-slide';

interface Titled {
  title?: string;
  fullName?: string;
  /** A thread has a question and the answers to it. */
  question?: Message;
  messages?: Message[];
}

interface Message {
  /** HTML. */
  message: string;
  userAccount?: { fullName?: string };
}

const REPORTED: Partial<Record<SlideKind, SlideRenderedEvent['contentType']>> = {
  QUESTION: 'answer',
  USER: 'profile',
  Advert: 'Advert',
};

/** Shows the title and texts of an item whose kind has no slide component of its own. */
@Component({
  selector: 'app-plain-slide',
  imports: [CleanTextPipe, IconComponent, IonContent],
  template: `
    @if (stack(); as stack) {
      <button type="button" class="bare-button" aria-label="Close" (click)="stack.pop()">
        <app-icon name="far-times" />
      </button>
    }
    <ion-content [scrollEvents]="true" (ionScroll)="footer.onScroll($event)">
      <h1 [innerHTML]="title() | cleanText"></h1>
      @for (text of texts(); track $index) {
        <section>
          @if (text.userAccount?.fullName; as author) {
            <h2>{{ author }}</h2>
          }
          <div dir="auto" [innerHTML]="text.message"></div>
        </section>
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

    /* On narrow windows, a bar above the slide has the back button. */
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
  `,
})
export class PlainSlideComponent {
  readonly item = input.required<ContentItem>();
  readonly render = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();

  protected readonly footer = inject(FooterNavService);
  private readonly content = viewChild.required(IonContent, { read: ElementRef });
  private readonly record = computed(() => (this.item().content ?? {}) as Titled);
  protected readonly title = computed(() => this.record().title || this.record().fullName || '');
  protected readonly texts = computed(() => {
    const { question, messages = [] } = this.record();
    return [question, ...messages].filter((one) => !!one);
  });
  /** The navigation stack that holds the viewer, if any; closing the slide pops it. */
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
}
