import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { showKeyboardBar } from '../../core/device/keyboard';
import { moveFocus } from '../../core/focus/last-used-element';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import type { IDrill } from '../../core/records/drill';
import { ToastService } from '../../core/toast.service';
import { DrillGuide } from '../../engagement/drill-guide.service';
import { DrillsCommentsComponent } from '../../item/comments/drills-comments.component';
import { PageComments } from '../../item/comments/page-comments';
import { DrillsDescriptionComponent } from '../../item/description/drills-description.component';
import { drillPath, drillTitle, sharedPath, unwrapDrill } from '../../item/drill-fields';
import { InteractionButtonComponent } from '../../item/interaction/interaction-button.component';
import { ItemPage } from '../../item/item-page';
import { LibraryNavigationService } from '../../item/library-navigation.service';
import { CameByComponent } from '../../item/notification/came-by.component';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { PageBarComponent } from '../../item/page-bar/page-bar.component';
import { ItemQuestionsComponent } from '../../item/questions/item-questions.component';
import { DrillsRelatedComponent } from '../../item/related/drills-related.component';
import type { RelatedContent } from '../../item/related/related-content.service';
import { injectIsPainted } from '../../ui/after-paint';
import { ScrollVanishDirective } from '../../ui/directives/scroll-vanish.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { CategoryTitlePipe } from '../../ui/pipes/category-title.pipe';
import { CleanNumbersFromTitlePipe } from '../../ui/pipes/clean-numbers-from-title.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { injectNavigations } from '../../ui/route-params';
import type { MoreProps, SlideRenderedEvent } from '../../viewer/content-item';
import { reportSlide } from '../../viewer/report-slide';
import { discoveries } from './discovery';
import { DrillPageService, type OpenedDrill } from './drill-page.service';
import { DrillStaffService } from './drill-staff.service';
import { PageSize } from './page-size';
import { DrillStageComponent } from './stage/drill-stage.component';

/** Time until the user has seen the drill, so that the guide may point at something (ms). */
const SEEN = 500;
const SCROLL = 300;
/** How long the message about a drill that was not added is shown (ms). */
const NOT_ADDED_MS = 5000;
/** Headings and paragraphs of the texts. */
const PARTS = 'h3, .notes :is(p, li), .notes:not(:has(p, li))';

/** The page of a library drill, usually a slide of the viewer. */
@Component({
  selector: 'app-drills',
  imports: [
    CategoryTitlePipe,
    CleanNumbersFromTitlePipe,
    CleanTextPipe,
    DrillsCommentsComponent,
    DrillsDescriptionComponent,
    ItemQuestionsComponent,
    DrillsRelatedComponent,
    DrillStageComponent,
    IconComponent,
    InteractionButtonComponent,
    IonContent,
    CameByComponent,
    PageBarComponent,
    PageMessageComponent,
    ScrollVanishDirective,
  ],
  // Keeps the keyboard and screen readers out of neighbouring slides.
  host: { '[inert]': '!render()' },
  providers: [PageComments, PageSize],
  templateUrl: './drills.component.html',
  styleUrls: ['../../item/item-page.scss', './drills.component.scss', '../../item/magnified.scss'],
})
export class DrillsComponent {
  private readonly pages = inject(DrillPageService);
  private readonly libraryNavigation = inject(LibraryNavigationService);
  private readonly staff = inject(DrillStaffService);
  private readonly guide = inject(DrillGuide);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly toasts = inject(ToastService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly router = inject(Router);
  private readonly address = this.router.url;
  protected readonly comments = inject(PageComments);
  protected readonly size = inject(PageSize);

  readonly drill = input<OpenedDrill>();
  /**
   * True for the visible slide. Only that one loads its data, plays videos and shows all sections.
   */
  readonly render = input(false);
  readonly inVScroller = input(false);
  /** The notification from which the user opened the drill. */
  readonly not = input<InteractionNotification>();
  readonly moreProps = input<MoreProps>();
  readonly slideRendered = output<SlideRenderedEvent>();

  protected readonly from = computed((): MoreProps => this.moreProps() ?? {});
  protected readonly page = new ItemPage(this.from);
  protected readonly isStaff = !!this.page.user?.adminAccess;
  protected readonly canCopyText = this.staff.canCopyText();

  /** The complete record, if it was loaded before. */
  private readonly known = computed(() => this.pages.known(this.drill()));
  /** The drill as it was passed in, later the complete record. */
  protected readonly shown = linkedSignal<IDrill | undefined>(() => {
    const opened = this.drill();
    return this.known() ?? (opened && unwrapDrill(opened));
  });
  protected readonly ready = linkedSignal(() => !!this.known());
  protected readonly hasFailed = signal(false);
  /** The page keeps room for the texts that the list's record lacks. */
  protected readonly waiting = computed(() => !this.ready() && !this.hasFailed());
  protected readonly related = signal<RelatedContent | undefined>(undefined);
  /** Also true while loading, to keep the space free. */
  protected readonly hasRelated = computed(() => {
    const { drills, sessions } = this.related() ?? {};
    return !this.related() || !!drills?.length || !!sessions?.length;
  });
  protected readonly loggingUrl = signal('');
  private readonly interaction = viewChild(InteractionButtonComponent);
  /** Moves the focus to the comment field, after the user chose "Comment" in the menu. */
  protected readonly isWriting = signal(false);
  private startedSetUpPage = false;
  private loading: ReturnType<DrillPageService['load']> | undefined;

  protected readonly showCategoryButton = computed(
    () => !this.address.includes('/drills') || !!this.moreProps()?.fromAssistant,
  );
  /** Delays the sections below the texts until these are visible. */
  protected readonly isPainted = injectIsPainted();

  private readonly content = viewChild(IonContent, { read: ElementRef });
  protected readonly scrollArea = computed<HTMLIonContentElement | undefined>(
    () => this.content()?.nativeElement,
  );

  constructor() {
    reportSlide(this.render, this.slideRendered, () => ({
      heading: drillTitle(this.shown() ?? {}),
      scrollArea: this.scrollArea(),
      contentType: 'drill',
    }));
    effect(() => {
      if (this.render() && this.drill()) untracked(() => this.setupPage());
      if (this.render()) return;
      // Don't focus the comment field again when the user returns to this slide.
      this.isWriting.set(false);
    });
    effect(() => {
      // The list's record has the size, too: a video started before the rest arrives stays in
      // place.
      const drill = this.shown();
      if (drill) untracked(() => this.size.fit(drill));
    });
    afterRenderEffect(() => {
      this.waiting();
      // The texts of a neighbouring slide have no height at first.
      this.isPainted();
      if (this.shown()) untracked(() => this.size.measureTexts(this.scrollArea()));
    });
    // A notification may lead to the drill that is already open.
    injectNavigations().subscribe(() => this.ready() && this.showNews());
    void showKeyboardBar(true);
    inject(DestroyRef).onDestroy(() => void showKeyboardBar(false));
  }

  private setupPage(): void {
    if (this.startedSetUpPage) return;
    this.startedSetUpPage = true;
    this.page.entered();
    for (const name of discoveries(this.page.user?.memberDays, this.address)) {
      this.page.noteFirst(name);
    }
    void this.load();
    setTimeout(() => this.guide.opened(this.interactionButton(), !!this.from().fromNewsfeed), SEEN);
  }

  private interactionButton(): HTMLElement | undefined {
    return this.interaction()?.button().nativeElement;
  }

  protected async load(): Promise<void> {
    const opened = this.drill();
    if (!opened) return;
    this.hasFailed.set(false);
    this.loading = this.pages.load(opened);
    const drill = await this.loading;
    this.hasFailed.set(drill === undefined);
    if (!drill) {
      // For a drill that was removed from the library, the list's record is all there is.
      this.ready.set(drill === null);
      this.showRelated({});
      return;
    }
    this.shown.set(drill);
    this.ready.set(true);
    this.showNews();
    const { userLogBeanId } = this.page.user ?? {};
    this.loggingUrl.set(this.pages.viewLog(drill, userLogBeanId, !!this.from().fromNewsfeed));
    if (drill.pVId && drill.sportCodeId) {
      this.guide.arrived(drill, this.interactionButton(), !!this.from().fromRelated);
      await this.pages.loadRelated(drill, (content) => this.showRelated(content));
    } else {
      this.showRelated({});
    }
  }

  private showRelated({ drills = [], sessions = [], questions = [] }: RelatedContent): void {
    this.related.set({ drills, sessions, questions });
  }

  /** Scrolls to a section, and then again in case it has moved in the meantime. */
  async buttonClick(id: string): Promise<void> {
    const section = this.host.querySelector<HTMLElement>(`#${id}`);
    const area = this.scrollArea();
    if (!section || !area) return;
    const top = () => Math.max(0, section.offsetTop - this.size.covered(area) - 16);
    await area.scrollToPoint(0, top(), SCROLL);
    await area.scrollToPoint(0, top(), 0);
    // If the user is already writing a comment there, keep the field in view.
    const field = document.activeElement;
    if (section.contains(field))
      field?.closest('app-write-comment')?.scrollIntoView({ block: 'nearest' });
  }

  /**
   * Shows the rest of the texts, and moves the focus to where they were cut, because the button
   * disappears.
   */
  protected readOn(): void {
    const texts = this.host.querySelector('#description');
    // The upper half of the button hides nothing yet.
    const { top = 0, height = 0 } = texts?.querySelector('.more')?.getBoundingClientRect() ?? {};
    const end = top + height / 2;
    const parts = texts?.querySelectorAll<HTMLElement>(PARTS) ?? [];
    const next = [...parts].find((part) => part.getBoundingClientRect().bottom > end);
    if (next) next.tabIndex = -1;
    moveFocus(next);
    this.size.liftCap();
  }

  protected async openInteractionMenu(event: Event): Promise<void> {
    const drill = this.shown();
    const whole = () => this.whole(drill!);
    const result = drill && (await this.page.openMenu(event, { drill, whole }));
    if (drill && result?.openCat)
      void this.libraryNavigation.toLibrary(`/app/${sharedPath(drill)}`);
    this.isWriting.set(!!result?.scrollToComments);
    if (result?.scrollToComments || result?.updateComments) this.showComments();
  }

  /**
   * Waits until the drill is complete, unless the user goes back meanwhile. If it can't be loaded,
   * tells the user.
   */
  private async whole(known: IDrill): Promise<IDrill | 'left'> {
    if (this.ready()) return this.shown() ?? known;
    if (this.hasFailed()) void this.load();
    const drill = await this.overlay.duringUnlessLeft(async () => this.loading);
    // For a drill that was removed from the library, the list's record is all there is.
    if (drill !== undefined) return drill ?? known;
    const message = 'Its texts couldn’t be loaded. Please try again.';
    void this.toasts.presentToast(message, 'Drill not added', 'bottom', NOT_ADDED_MS);
    return 'left';
  }

  /** Shows the comments if a notification of a new one has led here. */
  private showNews(): void {
    const { pathname, searchParams } = new URL(this.router.url, location.origin);
    const isHere = this.render() && pathname.endsWith(`/${drillPath(this.shown() ?? {})}`);
    if (isHere && searchParams.has('comments')) this.showComments();
  }

  protected showComments(): void {
    const drill = this.shown();
    if (drill) this.comments.open({ drill }, () => void this.buttonClick('comments-section'));
  }

  protected async showDrillOptions(event: Event, drill: IDrill): Promise<void> {
    const isWanted = await this.staff.openOptions(event, drill);
    const content = isWanted && (await this.pages.fetchRelated(drill));
    if (content) this.showRelated(content);
  }

  protected copyText(drill: IDrill): void {
    void this.staff.copyText(drill);
  }

  protected toCategory(drill: IDrill): void {
    void this.libraryNavigation.toCategory(drill);
  }
}
