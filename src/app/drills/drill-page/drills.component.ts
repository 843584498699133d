import {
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
import { TranslatePipe } from '@ngx-translate/core';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import { showKeyboardBar } from '../../core/device/keyboard';
import { writeClipboard } from '../../core/device/clipboard';
import { SETTINGS } from '../../core/settings';
import { ToastService } from '../../core/toast.service';
import { FooterNavService } from '../../frame/footer-nav.service';
import { injectIsPainted } from '../../ui/after-paint';
import { IconComponent } from '../../ui/icon/icon.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { ScrollVanishDirective } from '../../ui/directives/scroll-vanish.directive';
import { CategoryTitlePipe } from '../../ui/pipes/category-title.pipe';
import { CleanNumbersFromTitlePipe } from '../../ui/pipes/clean-numbers-from-title.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { NotificationItemComponent } from '../../item/notification/notification-item.component';
import type { MoreProps, SlideRenderedEvent } from '../../viewer/content-item';
import { reportSlide } from '../../viewer/report-slide';
import type { IDrill } from '../../core/records/drill';
import type { RelatedContent } from '../../item/related/related-content.service';
import { drillTitle, sharedPath, unwrapDrill } from '../../item/drill-fields';
import { copiedText } from './copied-text';
import { DrillsCommentsComponent } from '../../item/comments/drills-comments.component';
import { DrillsDescriptionComponent } from '../../item/description/drills-description.component';
import { DrillPageService, type OpenedDrill } from './drill-page.service';
import { whenNeverDone } from '../../account/first-time';
import { InteractionButtonComponent } from '../../item/interaction/interaction-button.component';
import { ItemActionsService } from '../../item/interaction/item-actions.service';
import { PageBarComponent } from '../../item/page-bar/page-bar.component';
import { PageComments } from '../../item/comments/page-comments';
import { PageMenusService } from '../../item/page-menus.service';
import { PageSize } from './page-size';
import { ItemQuestionsComponent } from '../../item/questions/item-questions.component';
import { DrillsRelatedComponent } from '../../item/related/drills-related.component';
import { DrillStageComponent } from './stage/drill-stage.component';
import { viewLogAddress } from './view-log';
import { TakersService } from '../../item/takers.service';
import { WaysOutService } from '../../item/ways-out.service';
import { hasWayBack, isFromFeed } from '../../viewer/way-back/openers';
import { WayBackService } from '../../viewer/way-back/way-back.service';

/** After this long the texts are laid out and can be measured; ms. */
const SETTLED = 500;
const SCROLL = 300;

/** The page of one drill of the library, in most places a slide of the content viewer. */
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
    NotificationItemComponent,
    PageBarComponent,
    PageMessageComponent,
    ScrollVanishDirective,
    TranslatePipe,
  ],
  // Keys and screen readers pass over the slides beside the shown one.
  host: { '[inert]': '!render()' },
  providers: [PageComments, PageSize],
  templateUrl: './drills.component.html',
  styleUrl: './drills.component.scss',
})
export class DrillsComponent {
  private readonly pages = inject(DrillPageService);
  private readonly menus = inject(PageMenusService);
  private readonly actions = inject(ItemActionsService);
  private readonly ways = inject(WaysOutService);
  private readonly wayBack = inject(WayBackService);
  private readonly footer = inject(FooterNavService);
  private readonly userActions = inject(UserActionService);
  private readonly toasts = inject(ToastService);
  private readonly settings = inject(SETTINGS);
  private readonly destroyRef = inject(DestroyRef);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly address = inject(Router).url;
  protected readonly takers = inject(TakersService);
  protected readonly user = inject(UserAccountService).currentUser().user;

  readonly drill = input<OpenedDrill>();
  /** The slide in view: it alone loads, plays and has sections; the others are still previews. */
  readonly render = input(false);
  readonly inVScroller = input(false);
  readonly fromNewsfeed = input(false);
  /** Opened from a search: the record is a hit with the drill inside. */
  readonly fromOther = input(false);
  readonly fromRelated = input(false);
  /** Through which the reader came here. */
  readonly not = input<InteractionNotification>();
  readonly moreProps = input<MoreProps>();
  readonly slideRendered = output<SlideRenderedEvent>();

  protected readonly from = computed((): MoreProps => ({
    fromNewsfeed: this.fromNewsfeed(),
    fromOther: this.fromOther(),
    fromRelated: this.fromRelated(),
    ...this.moreProps(),
  }));
  protected readonly isFromFeed = computed(() => isFromFeed(this.from()));

  /** The drill as it came, then the whole one. */
  protected readonly shown = linkedSignal<IDrill | undefined>(() => {
    const opened = this.drill();
    return opened && ((this.from().fromOther && opened.data) || unwrapDrill(opened));
  });
  protected readonly ready = signal(false);
  protected readonly missed = signal(false);
  protected readonly related = signal<RelatedContent | undefined>(undefined);
  /** Also while it loads: the place is kept. */
  protected readonly hasRelated = computed(() => {
    const { drills, sessions } = this.related() ?? {};
    return !this.related() || !!drills?.length || !!sessions?.length;
  });
  protected readonly loggingUrl = signal('');
  private startedSetUpPage = false;

  protected readonly hasWayBack = computed(() => hasWayBack(this.from()));
  protected readonly showCategoryButton = computed(
    () => !this.address.includes('/drills') || !!this.moreProps()?.fromAssistant,
  );
  protected readonly canCopyText = signal(
    this.settings.copyTextAccounts.includes(this.user?.userName ?? ''),
  );

  protected readonly size = inject(PageSize);
  protected readonly isScrolling = signal(false);
  protected readonly showTryThis = signal(false);
  protected readonly isAdding = signal(false);

  protected readonly comments = inject(PageComments);
  /** What lies below the texts comes after them. */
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
    });
    void showKeyboardBar(true);
    this.destroyRef.onDestroy(() => void showKeyboardBar(false));
  }

  private setupPage(): void {
    if (this.startedSetUpPage) return;
    this.startedSetUpPage = true;
    whenNeverDone(this.userActions, 'openedInteractionButton', this.destroyRef, () =>
      this.showTryThis.set(true),
    );
    this.noteDiscovery();
    void this.load();
    setTimeout(() => this.size.measureTexts(this.scrollArea()), SETTLED);
  }

  /** What newcomers find on their first day tells how well the app leads them. */
  private noteDiscovery(): void {
    if ((this.user?.memberDays ?? 0) >= 1) return;
    const found = [
      !this.address.includes('/home') && 'discoveredADrillDay1',
      this.address.includes('/drills/') && 'discoveredADrillInDrillsDay1',
    ];
    for (const name of found) {
      if (!name) continue;
      whenNeverDone(this.userActions, name, this.destroyRef, () =>
        this.userActions.recordUserAction(name),
      );
    }
  }

  protected async load(): Promise<void> {
    const opened = this.drill();
    if (!opened) return;
    this.missed.set(false);
    const drill = await this.pages.load(opened, !!this.from().fromOther);
    this.missed.set(drill === undefined);
    if (!drill) {
      // What the list knows of a withdrawn drill is all there is.
      this.ready.set(drill === null);
      this.showRelated({});
      return;
    }
    this.shown.set(drill);
    this.ready.set(true);
    const { productionServer } = this.settings;
    const logId = this.user?.userLogBeanId;
    this.loggingUrl.set(viewLogAddress(productionServer, drill, logId, !!this.from().fromNewsfeed));
    if (drill.pVId && drill.sportCodeId) {
      this.size.fit(drill);
      await this.pages.loadRelated(drill, (content) => this.showRelated(content));
    } else {
      this.showRelated({});
    }
  }

  private showRelated({ drills = [], sessions = [], questions = [] }: RelatedContent): void {
    this.related.set({ drills, sessions, questions });
  }

  protected onScroll(event: { detail: { deltaY: number } }): void {
    const { deltaY } = event.detail;
    if (deltaY) this.isScrolling.set(deltaY > 0);
    this.footer.onScroll(event);
  }

  /** Scrolls to a section, and once more when what stands above it has moved it meanwhile. */
  async buttonClick(id: string): Promise<void> {
    const section = this.host.querySelector<HTMLElement>(`#${id}`);
    const area = this.scrollArea();
    if (!section || !area) return;
    const top = () => Math.max(0, section.offsetTop - this.size.covered(area) - 16);
    await area.scrollToPoint(0, top(), SCROLL);
    await area.scrollToPoint(0, top(), 0);
  }

  protected async openInteractionMenu(event: Event): Promise<void> {
    event.stopPropagation();
    this.showTryThis.set(false);
    const drill = this.shown();
    if (!drill) return;
    const showOpenInCat = this.isFromFeed() || !!this.from().fromRelated;
    const result = await this.menus.openInteractionMenu(
      event,
      { drill, showOpenInCat },
      this.isFromFeed(),
    );
    if (result?.openCat) void this.ways.toLibrary(`/app/${sharedPath(drill)}`);
    if (result?.scrollToComments || result?.updateComments) this.showComments();
  }

  /** The menu offers it too; this is for who picks drills one after the other. */
  protected async addToClipboard(drill: IDrill): Promise<void> {
    this.isAdding.set(true);
    await this.actions.addToClipboard({ drill }).finally(() => this.isAdding.set(false));
  }

  protected showComments(): void {
    const drill = this.shown();
    if (drill) this.comments.open(drill, () => void this.buttonClick('comments-section'));
  }

  protected async showDrillOptions(event: Event): Promise<void> {
    const drill = this.shown();
    if (!drill) return;
    const choice = await this.menus.openDrillOptions(event, drill, this.canCopyText());
    if (choice !== 'relatedContent') return;
    const content = await this.pages.fetchRelated(drill);
    if (content) this.showRelated(content);
  }

  protected async copyText(): Promise<void> {
    const drill = this.shown();
    if (!drill) return;
    const told = 'This drill text has been copied';
    await writeClipboard(copiedText(drill)).then(
      () => void this.toasts.presentToastWithOptions(told, '', 'top', 2500),
      () => undefined,
    );
  }

  protected toCategory(drill: IDrill): void {
    void this.ways.toCategory(drill);
  }

  protected leave(): void {
    this.wayBack.leave(this.from());
  }

  protected goBack(): void {
    this.wayBack.stepBack(this.from(), this.host);
  }
}
