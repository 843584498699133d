import { JsonPipe } from '@angular/common';
import {
  Component,
  computed,
  effect,
  ErrorHandler,
  inject,
  input,
  inputBinding,
  output,
  outputBinding,
  reflectComponentType,
  signal,
  type Type,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { PageMessageComponent } from '../../ui/page-message.component';
import type { ContentItem, MoreProps, SlideKind, SlideRenderedEvent } from '../content-item';
import { SlideShapesComponent } from './slide-shapes.component';
import { SlideTypes } from './slide-types.service';

/** The input that receives the record, for each kind of slide. */
const CONTENT_INPUT: Record<SlideKind, string> = {
  DRILL: 'drill',
  QUESTION: 'answer',
  COMMUNITY_DRILL: 'sketch',
  SKETCH: 'sketch',
  SESSION: 'session',
  SOW: 'sessions',
  USER: 'user',
  Advert: '',
};

/** Shows one item with the slide component of its kind, which is loaded on first use. */
@Component({
  selector: 'app-slide',
  // This class lets a modal's swipe-to-close know which element scrolls.
  host: { class: 'ion-content-scroll-host' },
  imports: [JsonPipe, PageMessageComponent, SlideShapesComponent],
  template: `
    <ng-container #container />
    @if (!isKnown()) {
      <pre>{{ item() | json }}</pre>
    } @else if (state() === 'failed') {
      <app-page-message
        heading="This page could not be loaded"
        button="Try again"
        (pressed)="load()"
      />
    } @else if (state() === 'loading') {
      <app-slide-shapes />
    }
  `,
  styleUrl: './slide.component.scss',
})
export class SlideComponent {
  readonly item = input.required<ContentItem>();
  readonly index = input.required<number>();
  /**
   * True for the visible slide. Only that one loads its data, plays videos and reports to the
   * viewer.
   */
  readonly render = input(false);
  readonly activeIndex = input(0);
  readonly moreProps = input<MoreProps>();
  readonly slideRendered = output<SlideRenderedEvent>();

  private readonly types = inject(SlideTypes);
  private readonly errors = inject(ErrorHandler);
  private readonly container = viewChild.required('container', { read: ViewContainerRef });
  protected readonly isKnown = computed(() => this.item().contentType in CONTENT_INPUT);
  protected readonly state = signal<'loading' | 'shown' | 'failed'>('loading');

  constructor() {
    effect(() => {
      if (this.isKnown()) untracked(() => void this.load());
    });
  }

  protected async load(): Promise<void> {
    const kind = this.item().contentType as SlideKind;
    const known = this.types.get(kind);
    if (!known) this.state.set('loading');
    try {
      this.create(known ?? (await this.types.load(kind)), kind);
      this.state.set('shown');
    } catch (error) {
      this.state.set('failed');
      // After an update, only a reload helps.
      this.errors.handleError(error);
    }
  }

  private create(type: Type<unknown>, kind: SlideKind): void {
    const values: Record<string, () => unknown> = {
      [CONTENT_INPUT[kind]]: () => this.item().content,
      inline: () => true,
      inVScroller: () => true,
      render: this.render,
      indexInSwiper: this.index,
      i: this.index,
      activeSlide: this.activeIndex,
      not: () => this.item().not,
      moreProps: this.moreProps,
      item: this.item,
    };
    const taken = reflectComponentType(type)?.inputs ?? [];
    const container = this.container();
    container.clear();
    container.createComponent(type, {
      bindings: [
        ...taken
          .filter(({ templateName }) => Object.hasOwn(values, templateName))
          .map(({ templateName }) => inputBinding(templateName, values[templateName])),
        outputBinding<SlideRenderedEvent>('slideRendered', (event) =>
          this.slideRendered.emit(event),
        ),
      ],
    });
  }
}
