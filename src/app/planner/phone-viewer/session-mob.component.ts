import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import type { UserDetails } from '../../account/user-details';
import { isUsable } from '../../core/focus/in-use';
import { titleIn } from '../../core/focus/last-used-element';
import { focusWhenReady } from '../../core/focus/opened';
import { whenReturned } from '../../core/offline.service';
import { isOfPreseason } from '../../plan/preseason';
import type { SessionEntityBean } from '../../plan/session-plan';
import { SharedCommentsComponent } from '../../plans/shared-comments.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { CarouselComponent } from '../../ui/carousel/carousel.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { PageMessageComponent } from '../../ui/page-message.component';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { PreseasonSplashComponent } from '../editor/preseason-splash.component';
import { GeneralSessionService } from '../general-session.service';
import { viewerChoices, withPublicLink } from '../options/plan-choices';
import { PlanOptionsService } from '../options/plan-options.service';
import { SavedPlanService } from '../saved-plan.service';
import { DiagramComponent } from './diagram.component';
import { holdPictures } from './held-pictures';
import { PairedCarousels } from './paired-carousels';
import { PlanReaderService } from './plan-reader.service';
import type { ScrollSignal } from './scroll-signals';
import { SessionMobCardComponent } from './session-mob-card.component';
import { SessionMobNoteComponent } from './session-mob-note.component';
import { type CardSize, nextSize, ownShape, phonePages, sectionAt } from './session-slides';

/** Elements in which the arrow keys have another meaning. */
const OWN_ARROWS = 'input, textarea, select, [contenteditable], [role="slider"]';

/** Shows a saved plan on a phone: pictures at the top, and the matching texts below. */
@Component({
  selector: 'app-session-mob',
  imports: [
    CarouselComponent,
    DiagramComponent,
    IconComponent,
    IonSpinner,
    PageMessageComponent,
    PreseasonSplashComponent,
    SafePipe,
    SessionMobCardComponent,
    SessionMobNoteComponent,
    SessionThumbComponent,
    SharedCommentsComponent,
  ],
  host: {
    '[class.published]': 'isPublished()',
    '[class.preseasonCss]': 'isPreseason()',
    '(keydown.arrowleft)': 'stepByKey($event, -1)',
    '(keydown.arrowright)': 'stepByKey($event, 1)',
  },
  templateUrl: './session-mob.component.html',
  styleUrls: ['../../ui/choices.scss', '../plan-window.scss', './session-mob.component.scss'],
})
export class SessionMobComponent implements OnInit {
  /** The plan's list record. Its title and picture show while the plan is loading. */
  readonly session = input<SessionEntityBean>();
  readonly sessionEntityId = input<number>();
  /** The complete plan, if it is already loaded. */
  readonly sessionEntityBean = input<SessionEntityBean>();
  /** Loads `sessionEntityBean` again. */
  readonly loadAgain = input<() => Promise<SessionEntityBean | undefined>>();
  readonly currentUser = input<UserDetails>();
  readonly sharedSession = input(false);
  readonly fsId = input<number>();
  readonly published = input(false);

  private readonly saved = inject(SavedPlanService);
  private readonly options = inject(PlanOptionsService);
  private readonly reader = inject(PlanReaderService);
  private readonly views = inject(GeneralSessionService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly close = injectClose();
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly plan = signal<SessionEntityBean | undefined>(undefined);
  /** JSON of the plan that has last arrived from the server. */
  private received = '';
  /** Why the plan can't be shown. */
  protected readonly failure = signal<'gone' | 'unread' | undefined>(undefined);
  protected readonly isPublished = computed(() => !!this.sessionEntityBean()?.publishedPage);
  protected readonly isPreseason = computed(() => isOfPreseason(this.sessionEntityBean()));
  protected readonly title = computed(() => (this.plan() ?? this.session())?.title ?? '');
  protected readonly pages = computed(() => {
    const plan = this.plan();
    return plan && phonePages(plan);
  });

  private readonly pictures = viewChild<CarouselComponent<unknown>>('pictures');
  private readonly texts = viewChild<CarouselComponent<unknown>>('texts');
  protected readonly pair = new PairedCarousels(this.pictures, this.texts);
  /**
   * The section that the user tapped. A section without practices starts on the same slide as the
   * next one, so the slide alone doesn't identify it.
   */
  private readonly chosen = signal<number | undefined>(undefined);
  protected readonly currentSection = computed(() => {
    const headings = this.pages()?.headings ?? [];
    const chosen = this.chosen();
    const isCurrent = headings[chosen ?? -1]?.rowIndex === this.pair.index();
    return isCurrent ? chosen : sectionAt(headings, this.pair.index());
  });

  private readonly slide = computed(() => this.pages()?.slides[this.pair.index()]);
  /** Sizes of the cards, by the slides' keys. */
  private readonly sizes = signal<Record<string, CardSize>>({});
  protected readonly size = computed((): CardSize => {
    const slide = this.slide();
    if (slide?.type === 'practiceRow' && !slide.main) return 'expanded';
    return this.sizes()[slide?.key ?? ''] ?? 'normal';
  });
  /** Width divided by height of the current picture. */
  protected readonly shape = computed(() => {
    const main = this.slide()?.main;
    return main && ownShape(main);
  });
  /** Index of the open text block on each slide, by the slide's key; 0 if missing. */
  protected readonly openNotes = signal<Record<string, number>>({});

  constructor() {
    this.destroyRef.onDestroy(() => this.pair.stop());
    effect(() => this.showTab(this.currentSection() ?? 0));
    holdPictures(this.pages);
    whenReturned(() => void this.refresh());
  }

  ngOnInit(): void {
    const whole = this.sessionEntityBean();
    if (whole?.sessionEntityId) this.receive(whole);
    else void this.loadSession();
  }

  protected async loadSession(): Promise<void> {
    const id = this.session()?.sessionEntityId ?? this.sessionEntityId();
    if (!id) return;
    this.failure.set(undefined);
    const plan = await this.read(id);
    if (!plan || plan === 'gone') return this.failure.set(plan ?? 'unread');
    this.receive(plan);
  }

  private read(id: number): ReturnType<PlanReaderService['read']> {
    return this.reader.read(id, {
      currentUser: this.currentUser(),
      fsId: this.fsId(),
      published: this.published(),
      sharedSession: this.sharedSession(),
    });
  }

  /** Shows what was changed on another device while this one was asleep or offline. */
  private async refresh(): Promise<void> {
    const shown = this.plan();
    if (!shown) return;
    const loadAgain = this.loadAgain();
    const plan = await (loadAgain ? loadAgain() : this.read(shown.sessionEntityId));
    if (!plan || plan === 'gone' || this.destroyRef.destroyed) return;
    const received = JSON.stringify(plan);
    if (received === this.received) return;
    this.received = received;
    const before = this.slide()?.key;
    this.plan.set(plan);
    // Practices may have been added or removed above the shown one.
    const slides = this.pages()?.slides ?? [];
    const index = slides.findIndex(({ key }) => key === before);
    const last = Math.max(0, slides.length - 1);
    const slide = index < 0 ? Math.min(this.pair.index(), last) : index;
    // The carousels get their new slides first.
    afterNextRender(() => this.pair.goTo(slide, false), { injector: this.injector });
  }

  private receive(plan: SessionEntityBean): void {
    this.received = JSON.stringify(plan);
    if (plan.openToPublic) this.views.recordSessionView(plan.sessionEntityId, 'session');
    this.plan.set(plan);
  }

  protected goToSection(index: number): void {
    this.chosen.set(index);
    this.pair.goTo(this.pages()?.headings[index].rowIndex ?? 0);
  }

  /**
   * Shows the slide before or after the current one, and moves the focus to its text, because the
   * old slide can't be used any more.
   */
  protected step(step: 1 | -1): void {
    const index = this.pair.index() + step;
    if (!this.pages()?.slides[index]) return;
    this.pair.goTo(index);
    focusWhenReady(() => {
      const text = this.host.querySelector<HTMLElement>(`[data-slide="${index}"] .content`);
      return text && isUsable(text) ? (titleIn(text) ?? text) : undefined;
    });
  }

  protected stepByKey(event: Event, step: 1 | -1): void {
    if ((event.target as Element).closest(OWN_ARROWS)) return;
    event.preventDefault();
    this.step(step);
  }

  private showTab(index: number): void {
    const strip = this.host.querySelector('nav');
    const tab = strip?.children[index] as HTMLElement | undefined;
    if (tab) strip?.scrollTo({ left: tab.offsetLeft - 32, behavior: 'smooth' });
  }

  /** Changes the card's size after a tap on its handle. */
  protected checkSlideHeight(): void {
    const slide = this.slide();
    if (slide) this.resize(slide.key, nextSize(this.size(), slide.main));
  }

  protected onScrollEvent(slide: string, signal: ScrollSignal): void {
    if (signal === 'open') this.resize(slide, 'expanded');
    else if (this.sizes()[slide] === 'expanded') this.resize(slide, 'normal');
  }

  private resize(slide: string, size: CardSize): void {
    this.sizes.update((sizes) => ({ ...sizes, [slide]: size }));
  }

  /** Opens a text block. If it is already open, opens the first one instead. */
  protected toggleOpen(slide: string, note: number, content: HTMLElement): void {
    const isOpen = (this.openNotes()[slide] ?? 0) === note;
    const opened = isOpen ? 0 : note;
    this.openNotes.update((notes) => ({ ...notes, [slide]: opened }));
    // On a phone held sideways, the block above that closes moves the opened one out of sight.
    const show = () => {
      content.scrollTop = (content.children[opened] as HTMLElement).offsetTop;
    };
    afterNextRender(show, { injector: this.injector });
  }

  protected async closeOptions(event: Event): Promise<void> {
    const plan = this.plan();
    if (!plan) return;
    const shown = withPublicLink(plan);
    const action = await this.options.choose(event, viewerChoices(shown));
    if (action === 'close') await this.close();
    else if (action === 'delete') {
      if (await this.options.delete(plan)) await this.close();
    } else if (action) {
      await this.options.run(action, shown);
      // Printing a plan without a picture creates one.
      if (action === 'printPDF' && !plan.directory && !this.isPublished()) {
        const saved = await this.saved.refreshLists(plan.sessionEntityId);
        if (saved?.directory) this.plan.set({ ...plan, directory: saved.directory });
      }
    }
  }
}
