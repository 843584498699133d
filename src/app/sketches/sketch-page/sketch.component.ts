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
import { IonContent } from '@ionic/angular/ion-content';
import { TranslateService } from '@ngx-translate/core';
import { KeptWordsService } from '../../account/kept-words.service';
import { UserProfileService } from '../../account/user-profile.service';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import { AlertService } from '../../core/alert.service';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { SETTINGS } from '../../core/settings';
import type { RelatedContent } from '../../item/related/related-content.service';
import { DrillsDescriptionComponent } from '../../item/description/drills-description.component';
import { whenNeverDone } from '../../account/first-time';
import { InteractionButtonComponent } from '../../item/interaction/interaction-button.component';
import { PageBarComponent } from '../../item/page-bar/page-bar.component';
import { PageMenusService } from '../../item/page-menus.service';
import { ItemQuestionsComponent } from '../../item/questions/item-questions.component';
import { DrillsRelatedComponent } from '../../item/related/drills-related.component';
import { TakersService } from '../../item/takers.service';
import { CounterService } from '../../engagement/counter.service';
import { FooterNavService } from '../../frame/footer-nav.service';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { NotificationItemComponent } from '../../item/notification/notification-item.component';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { ScrollVanishDirective } from '../../ui/directives/scroll-vanish.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { sketchTitle } from '../../ui/texts';
import type { MoreProps, SlideRenderedEvent } from '../../viewer/content-item';
import { reportSlide } from '../../viewer/report-slide';
import { hasWayBack, isFromFeed } from '../../viewer/way-back/openers';
import { WayBackService } from '../../viewer/way-back/way-back.service';
import { isStored, type Sketch } from '../sketch';
import { isCopyable } from './copy-rights';
import { placeOfTexts } from './edit-text/sketch-texts';
import { SketchEditTextComponent } from './edit-text/sketch-edit-text.component';
import { SketchActionsService } from './sketch-actions.service';
import { sketchLayout, stagePlace } from './sketch-layout';
import { SketchPageService } from './sketch-page.service';
import { SketchStageComponent } from './sketch-stage.component';

const SCROLL = 500;

/** The page of one user-made item, in most places a slide of the content viewer. */
@Component({
  selector: 'app-sketch',
  imports: [
    CommunityProfileComponent,
    DrillsDescriptionComponent,
    ItemQuestionsComponent,
    DrillsRelatedComponent,
    IconComponent,
    InteractionButtonComponent,
    IonContent,
    LuxonPipe,
    NotificationItemComponent,
    PageBarComponent,
    ScrollVanishDirective,
    SketchEditTextComponent,
    SketchStageComponent,
  ],
  // Keys and screen readers pass over the slides beside the shown one.
  host: { '[inert]': '!render()' },
  templateUrl: './sketch.component.html',
  styleUrl: './sketch.component.scss',
})
export class SketchComponent {
  private readonly profiles = inject(UserProfileService);
  private readonly pages = inject(SketchPageService);
  private readonly actions = inject(SketchActionsService);
  private readonly menus = inject(PageMenusService);
  private readonly footer = inject(FooterNavService);
  private readonly alerts = inject(AlertService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly texts = inject(TranslateService);
  private readonly views = inject(CounterService);
  private readonly wayBack = inject(WayBackService);
  private readonly houseAccount = inject(SETTINGS).houseAccountId;
  private readonly account = inject(UserAccountService).currentUser();
  private readonly userActions = inject(UserActionService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly takers = inject(TakersService);

  readonly sketch = input.required<Sketch>();
  readonly moreProps = input<MoreProps>({});
  /** The slide in view: it alone plays and has all its sections. */
  readonly render = input(true);
  /** Through which the reader came here. */
  readonly not = input<InteractionNotification>();
  readonly inVScroller = input(false);
  readonly fromNewsfeed = input(false);
  readonly fromRelated = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();

  /** The item as it came, then as it was changed or completed here. */
  protected readonly shown = linkedSignal(() => this.sketch());
  protected readonly from = computed((): MoreProps => ({
    fromNewsfeed: this.fromNewsfeed(),
    fromRelated: this.fromRelated(),
    ...this.moreProps(),
  }));
  protected readonly isFromFeed = computed(() => isFromFeed(this.from()));
  protected readonly adminAccess = !!this.account.user?.adminAccess;
  protected readonly isOwner = computed(() => {
    const { authorId } = this.shown();
    return Number(authorId) > 0 && Number(authorId) === Number(this.account.user?.userAccountId);
  });
  /** The house account stands for nobody. */
  protected readonly author = computed(() => {
    const { user } = this.shown();
    const isSomebody = user?.fullName && Number(user.userAccountId) !== this.houseAccount;
    return isSomebody ? user : undefined;
  });
  protected readonly hasAuthorRow = computed(
    () => !!this.author() && !this.not() && !this.from().fromFolders && !this.from().inMediaBrowser,
  );

  private readonly pageWidth = signal(500);
  protected readonly layout = computed(() => sketchLayout(this.shown(), this.pageWidth()));
  protected readonly isExpanded = signal(false);
  protected readonly place = computed(() => stagePlace(this.layout(), this.isExpanded()));
  protected readonly width = this.pageWidth.asReadonly();

  protected readonly related = signal<RelatedContent>({});
  protected readonly editTextMode = signal(false);
  /** Beside a phone's keyboard there is room for the words alone. */
  protected readonly isWritingOnly = computed(() => this.editTextMode() && this.layout().smallView);
  protected readonly isScrolling = signal(false);
  protected readonly showTryThis = signal(false);
  protected readonly hasWayBack = computed(() => hasWayBack(this.from()));

  private readonly kept = inject(KeptWordsService);
  private readonly content = viewChild(IonContent, { read: ElementRef });
  protected readonly scrollArea = computed<HTMLIonContentElement | undefined>(
    () => this.content()?.nativeElement,
  );
  protected readonly heading = computed(() => {
    const { title = '', description, user } = this.shown();
    return user ? sketchTitle(title, description) : title;
  });

  constructor() {
    this.watchWidth();
    reportSlide(this.render, this.slideRendered, () => ({
      heading: this.heading(),
      scrollArea: this.scrollArea(),
      contentType: 'community',
    }));
    effect(() => {
      if (this.render()) untracked(() => this.enter());
    });
    const isOpened = linkedSignal<Sketch, boolean>({
      source: this.sketch,
      computation: () => false,
    });
    effect(() => {
      if (!this.render() || isOpened()) return;
      isOpened.set(true);
      untracked(() => void this.complete());
    });
  }

  private watchWidth(): void {
    const observer = new ResizeObserver(([{ contentRect }]) => {
      if (contentRect.width) this.pageWidth.set(Math.round(contentRect.width));
    });
    observer.observe(this.host);
    this.destroyRef.onDestroy(() => observer.disconnect());
  }

  private enter(): void {
    this.views.countingCommunity();
    // What could not be saved the last time is offered again.
    const left = this.isOwner() && this.kept.read(placeOfTexts(this.shown()));
    if (left) this.editTextMode.set(true);
    whenNeverDone(this.userActions, 'openedInteractionButton', this.destroyRef, () =>
      this.showTryThis.set(true),
    );
  }

  /** Looks up what the record of a list lacks: its author, or the item that a found film became. */
  private async complete(): Promise<void> {
    const sketch = this.shown();
    const { authorId, user, customType, kvVidId } = sketch;
    this.showRelated(sketch);
    if (Number(authorId) > 0) {
      if (user || this.isOwner() || authorId === this.houseAccount) return;
      const author = await this.profiles.authorOf(Number(authorId));
      if (author) this.shown.update((shown) => ({ ...shown, user: { ...author } }));
    } else if (customType === 'youtubePreview' && kvVidId) {
      const stored = await this.pages.storedFilm(kvVidId, sketch.sportCodeId);
      if (stored && this.shown() === sketch) this.take(stored);
    }
  }

  /** A found film has become an item of its own. */
  private take(stored: Sketch): void {
    this.shown.set(stored);
    this.showRelated(stored);
  }

  private showRelated(sketch: Sketch): void {
    if (this.isOwner() || !isStored(sketch)) return;
    void this.pages.loadRelated(sketch, (content) => this.related.set(content));
  }

  protected onScroll(event: { detail: { deltaY: number } }): void {
    const { deltaY } = event.detail;
    if (deltaY) this.isScrolling.set(deltaY > 0);
    this.footer.onScroll(event);
  }

  // --- What the controls do -----------------------------------------------------------------

  protected async openInteractionMenu(event: Event): Promise<void> {
    event.stopPropagation();
    this.showTryThis.set(false);
    if (!isStored(this.shown()) && this.shown().customType === 'youtubePreview') {
      const stored = await this.overlay.during(() => this.pages.storeFilm(this.shown()));
      if (!stored) return;
      this.take(stored);
    }
    const sketch = this.shown();
    const result = await this.menus.openInteractionMenu(
      event,
      {
        customPractice: sketch,
        isOwner: this.isOwner(),
        canCopy: this.isOwner() && isCopyable(sketch),
        showOpenInCat: this.isFromFeed() || !!this.from().fromRelated,
      },
      this.isFromFeed(),
    );
    if (result?.scrollToComments) void this.showQuestions();
    if (result?.copyImage) await this.copy(sketch);
  }

  private copy(sketch: Sketch): Promise<void> {
    const { fromCommunity, fromFolders } = this.from();
    const visitor = fromCommunity || fromFolders ? this.account : undefined;
    return this.actions.copyImage(sketch, this.isOwner(), visitor);
  }

  private async showQuestions(): Promise<void> {
    await this.scrollArea()?.scrollToBottom(SCROLL);
    this.host
      .querySelector<HTMLElement>('app-drills-questions textarea, app-drills-questions input')
      ?.focus();
  }

  protected adminOptions(event: Event): void {
    void this.actions.adminOptions(event, this.shown(), (sketch) => this.shown.set(sketch));
  }

  protected async editSketch(event?: Event): Promise<void> {
    event?.stopPropagation();
    const saved = await this.actions.editSketch(this.shown());
    if (saved) this.shown.update((sketch) => ({ ...sketch, ...saved }));
  }

  protected async editAnimation(event?: Event): Promise<void> {
    event?.stopPropagation();
    const saved = await this.actions.editAnimation(this.shown());
    if (saved) this.shown.set(saved);
  }

  protected closeEdit(sketch: Sketch): void {
    this.editTextMode.set(false);
    this.shown.set(sketch);
  }

  protected explainWhy(): void {
    const kind = this.shown().privateContent ? 'private' : 'public';
    const text = this.texts.instant(`sketch.explain.${kind}ContentMember`);
    void this.alerts.say(text, undefined, 'Ok');
  }

  protected leave(): void {
    this.wayBack.leave(this.from());
  }

  protected goBack(): void {
    this.wayBack.stepBack(this.from(), this.host);
  }
}
