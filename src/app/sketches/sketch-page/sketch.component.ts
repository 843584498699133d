/*
 * Shows one user-made item with its author, texts, comments and related content, and lets its
 * owner edit it. Layout, author and heading derive from the signal `shown`, which starts as the
 * input record and is then updated by folder news, loaded details, staff actions and the editors.
 * The constructor wires the effects: a slide is counted whenever it comes into view, but its
 * details load only once per opened item. While the text form is open, changes from other sections
 * and staff actions are not taken over, since they would reset the form.
 */
import {
  Component,
  computed,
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
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { injectUser } from '../../account/signed-in';
import { TextDraftsService } from '../../account/text-drafts.service';
import { isOwn } from '../../account/user-record';
import { CounterService } from '../../engagement/counter.service';
import { FoldersService } from '../../folders/folders.service';
import { changedFields, followNews } from '../../folders/item-news';
import { DrillsCommentsComponent } from '../../item/comments/drills-comments.component';
import { PageComments } from '../../item/comments/page-comments';
import { DrillsDescriptionComponent } from '../../item/description/drills-description.component';
import { InteractionButtonComponent } from '../../item/interaction/interaction-button.component';
import { placeIn } from '../../item/item-layout';
import { ItemPage } from '../../item/item-page';
import { CameByComponent } from '../../item/notification/came-by.component';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { PageBarComponent } from '../../item/page-bar/page-bar.component';
import { ItemQuestionsComponent } from '../../item/questions/item-questions.component';
import { DrillsRelatedComponent } from '../../item/related/drills-related.component';
import type { RelatedContent } from '../../item/related/related-content.service';
import { shownRecord } from '../../item/shown-record';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { ScrollVanishDirective } from '../../ui/directives/scroll-vanish.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectWidth } from '../../ui/own-width';
import { PageMessageComponent } from '../../ui/page-message.component';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { injectMedia, WIDE } from '../../ui/screen-width';
import { sketchTitle } from '../../ui/texts';
import type { MoreProps, SlideRenderedEvent } from '../../viewer/content-item';
import { reportSlide } from '../../viewer/report-slide';
import { isStored, type Sketch } from '../sketch';
import { isCopyable } from './copy-rights';
import { SketchEditTextComponent } from './edit-text/sketch-edit-text.component';
import { draftKeyOf } from './edit-text/sketch-texts';
import { SketchActionsService } from './sketch-actions.service';
import { sketchLayout } from './sketch-layout';
import { SketchPageService } from './sketch-page.service';
import { SketchStageComponent } from './sketch-stage.component';

/**
 * Duration of the scroll to the comments in ms, as `scrollToBottom` expects it.
 */
const SCROLL = 500;
/** Width in px until the page is laid out. */
const ASSUMED_WIDTH = 500;

/** The page of a user-made item, usually a slide of the content viewer. */
@Component({
  selector: 'app-sketch',
  imports: [
    CommunityProfileComponent,
    DrillsCommentsComponent,
    DrillsDescriptionComponent,
    ItemQuestionsComponent,
    DrillsRelatedComponent,
    IconComponent,
    InteractionButtonComponent,
    IonContent,
    LuxonPipe,
    CameByComponent,
    PageBarComponent,
    PageMessageComponent,
    ScrollVanishDirective,
    SketchEditTextComponent,
    SketchStageComponent,
  ],
  // Keeps the focus and screen readers out of the slides that are off screen.
  host: { '[inert]': '!render()' },
  providers: [PageComments],
  templateUrl: './sketch.component.html',
  styleUrls: ['../../item/item-page.scss', './sketch.component.scss', '../../item/magnified.scss'],
})
export class SketchComponent {
  private readonly pages = inject(SketchPageService);
  private readonly actions = inject(SketchActionsService);
  private readonly textDrafts = inject(TextDraftsService);
  private readonly views = inject(CounterService);
  /**
   * Provided by this component, so that slides open side by side don't share their comments.
   */
  protected readonly comments = inject(PageComments);

  readonly sketch = input.required<Sketch>();
  readonly moreProps = input<MoreProps>({});
  /** Whether this slide is in view. Only that one plays and has all sections. */
  readonly render = input(true);
  /** The notification that led here. */
  readonly not = input<InteractionNotification>();
  readonly inVScroller = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();

  /** The item's record, with all changes since the page was opened. */
  protected readonly shown = shownRecord(this.sketch);
  /** Also changed by the open form, whose other changes are shown when it closes. */
  protected readonly isPrivate = linkedSignal(() => !!this.shown().privateContent);
  protected readonly page = new ItemPage(this.moreProps);
  /**
   * Read once when the page is created, and only after `page` is set, as fields are initialized in
   * order. `isOwner`, in contrast, follows changes of the user and the record.
   */
  protected readonly adminAccess = !!this.page.user?.adminAccess;
  private readonly user = injectUser();
  protected readonly isOwner = computed(() => isOwn(this.shown(), this.user()));
  protected readonly author = computed(() => this.pages.authorIn(this.shown()));
  protected readonly hasAuthorRow = computed(
    () =>
      !!this.author() &&
      !this.not() &&
      !this.moreProps().fromFolders &&
      !this.moreProps().inMediaBrowser,
  );

  private readonly measured = injectWidth();
  protected readonly width = computed(() => this.measured() || ASSUMED_WIDTH);
  protected readonly layout = computed(() => sketchLayout(this.shown(), this.width()));
  protected readonly isExpanded = signal(false);
  protected readonly place = computed(() => placeIn(this.layout(), this.isExpanded()));

  /** False on phones, where there is no room beside the picture. */
  private readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  /** Whether the author is shown beside the picture, even if that is the house account. */
  protected readonly hasAuthorBeside = computed(
    () =>
      this.isWide() &&
      this.place() === 'holder' &&
      this.layout().isSideLayout &&
      !!this.shown().user?.fullName,
  );
  /** The author to name below the item; on narrow pages also the house account. */
  protected readonly authorBelow = computed(() => {
    // An owner needs no author line, and a name that already stands in the author row or beside
    // the picture isn't repeated.
    if (this.isOwner() || this.hasAuthorRow() || this.hasAuthorBeside()) return undefined;
    const { user } = this.shown();
    return this.layout().smallView && user?.fullName ? user : this.author();
  });

  protected readonly related = signal<RelatedContent>({});
  protected readonly editTextMode = signal(false);
  /** A phone's keyboard leaves room only for the form. */
  protected readonly isWritingOnly = computed(() => this.editTextMode() && this.layout().smallView);

  /** Moves the focus to the comment field, after the user chose "Comment" in the menu. */
  protected readonly isWriting = signal(false);

  /**
   * Undefined while the form is closed. `saver.finish()` is then skipped, and as the editors stop
   * only on an explicit false, they open at once.
   */
  private readonly editor = viewChild(SketchEditTextComponent);
  /**
   * Read as an element, because the scroll methods are called on the `ion-content` element itself.
   */
  private readonly content = viewChild(IonContent, { read: ElementRef });
  protected readonly scrollArea = computed<HTMLIonContentElement | undefined>(
    () => this.content()?.nativeElement,
  );
  protected readonly heading = computed(() => {
    const { title = '', description, user } = this.shown();
    return user ? sketchTitle(title, description) : title;
  });

  /**
   * Required inputs can't be read yet while the constructor runs. It therefore hands over signals
   * and functions, and its effects first run when the inputs are set.
   */
  constructor() {
    reportSlide(this.render, this.slideRendered, () => ({
      heading: this.heading(),
      scrollArea: this.scrollArea(),
      contentType: 'community',
    }));
    followNews<Sketch>({
      opened: this.sketch,
      // Pages that were not opened from a folder have no folder whose news could concern them.
      folder: () => (this.moreProps().fromFolders ? this.sketch().sessionFolderId : undefined),
      find: ({ media = [] }, { customPracticeId: id }) =>
        media.find((one) => one.customPracticeId === id) as Partial<Sketch> | undefined,
      isEdited: this.editTextMode,
      show: (changes) => this.shown.update((shown) => ({ ...shown, ...changes })),
    });
    // The same item may be open in another section, where the user changes it.
    inject(FoldersService)
      .changedMedia.pipe(takeUntilDestroyed())
      .subscribe((changed) => {
        const shown = this.shown();
        // The stream carries changes of all media, so others are sorted out by id.
        if (changed.customPracticeId !== shown.customPracticeId || this.editTextMode()) return;
        const changes = changedFields<Partial<Sketch>>(shown, changed as Partial<Sketch>);
        // Without a difference the record stays the same object. That avoids needless updates and
        // matters to `complete`, which compares records by identity.
        if (Object.keys(changes).length) this.shown.set({ ...shown, ...changes });
      });
    // Only `render` may trigger this. Without `untracked`, signals read in `enter` could count the
    // same view again.
    effect(() => {
      if (this.render()) untracked(() => this.enter());
    });
    // Runs again once the owner of the drafts is known. The draft is read untracked, so a later
    // change of the record or the user doesn't reopen a form that was closed.
    effect(() => {
      if (!this.render() || !this.textDrafts.owner()) return;
      // If texts could not be saved last time, open the form with them again.
      const isLeft = () => this.isOwner() && !!this.textDrafts.read(draftKeyOf(this.shown()));
      if (untracked(isLeft)) this.editTextMode.set(true);
    });
    // Remembers whether the details of the current item were requested. A new input record resets
    // it, so a reused slide loads the details of its next item.
    const isOpened = linkedSignal<Sketch, boolean>({
      source: this.sketch,
      computation: () => false,
    });
    // Setting `isOpened` runs the effect once more, which then ends at the first check. Swiping
    // away and back doesn't load again for the same reason.
    effect(() => {
      if (!this.render() || isOpened()) return;
      isOpened.set(true);
      untracked(() => void this.complete());
    });
  }

  private enter(): void {
    this.views.countingCommunity();
    this.page.entered();
  }

  /** Loads what records from lists don't have: the author, or the stored item of a video. */
  private async complete(): Promise<void> {
    // Kept as a snapshot, to find out after the request whether the page still shows the same
    // record.
    const sketch = this.shown();
    const { authorId, customType, kvVidId } = sketch;
    this.showRelated(sketch);
    if (isStored(sketch)) this.comments.load({ sketch });
    // A missing id becomes NaN, which is not above 0, so such a record goes on to the check for a
    // video.
    if (Number(authorId) > 0) {
      const author = this.isOwner() ? undefined : await this.pages.findAuthor(sketch);
      // Merges into the current record and not into the snapshot, so changes that arrived during
      // the request are kept.
      if (author) this.shown.update((shown) => ({ ...shown, user: { ...author } }));
    } else if (customType === 'youtubePreview' && kvVidId) {
      const stored = await this.pages.storedVideo(kvVidId, sketch.sportCodeId);
      // A record that was replaced or changed in the meantime is another object, so a late reply
      // can't overwrite it.
      if (stored && this.shown() === sketch) this.take(stored);
    }
  }

  /** Replaces a found video by its stored item. */
  private take(stored: Sketch): void {
    // Has to come first, as `showRelated` asks `isOwner`, which depends on the shown record.
    // Related content and comments are requested again because the preview had no stored item to
    // load them for.
    this.shown.set(stored);
    this.showRelated(stored);
    this.comments.load({ sketch: stored });
  }

  private showRelated(sketch: Sketch): void {
    // Owners get no related content, and without a stored item there is no id to ask for.
    if (this.isOwner() || !isStored(sketch)) return;
    void this.pages.loadRelated(sketch, (content) => this.related.set(content));
  }

  // --- Buttons and menus --------------------------------------------------------------------

  protected async openInteractionMenu(event: Event): Promise<void> {
    event.stopPropagation();
    // A video that is only a preview is stored before the menu opens, since the menu's actions
    // need a stored item. If that fails, `storeVideo` has already told the user.
    if (!isStored(this.shown()) && this.shown().customType === 'youtubePreview') {
      const stored = await this.pages.storeVideo(this.shown());
      if (!stored) return;
      this.take(stored);
    }
    // Read again, because `take` may just have replaced the record.
    const sketch = this.shown();
    const result = await this.page.openMenu(event, {
      customPractice: sketch,
      isOwner: this.isOwner(),
      canCopy: this.isOwner() && isCopyable(sketch),
    });
    // Also sets false after any other choice, so an earlier "Comment" doesn't keep the focus
    // request alive.
    this.isWriting.set(!!result?.scrollToComments);
    if (result?.scrollToComments) this.showComments();
    if (result?.updateComments) this.comments.load({ sketch });
    if (result?.copyImage) await this.copy(sketch);
  }

  /**
   * Somebody who came from the community or a folder counts as a visitor, for whom `copyImage`
   * checks the rights. On other ways here, only the owner can copy.
   */
  private copy(sketch: Sketch): Promise<void> {
    const { fromCommunity, fromFolders } = this.moreProps();
    return this.actions.copyImage(sketch, this.isOwner(), !!(fromCommunity || fromFolders));
  }

  protected showComments(): void {
    const sketch = this.shown();
    this.comments.open({ sketch }, () => void this.scrollArea()?.scrollToBottom(SCROLL));
  }

  protected adminOptions(event: Event): void {
    // The callback may run twice, at once and again to undo, and gets only the changed fields, so
    // they are merged into the record.
    void this.actions.adminOptions(event, this.shown(), (fields) => {
      // A new record would reset the texts that are being edited.
      if (!this.editTextMode()) this.shown.update((sketch) => ({ ...sketch, ...fields }));
    });
  }

  protected async editSketch(event: Event): Promise<void> {
    event.stopPropagation();
    // The editor loads the item from the server, so save the texts first.
    if ((await this.editor()?.saver.finish()) === false) return;
    const saved = await this.actions.editSketch(this.shown());
    // Fields that the saved record lacks, such as an author loaded later, stay. Nothing is saved
    // here if the user made a copy, as the service then leaves for the copy's page.
    if (saved) this.shown.update((sketch) => ({ ...sketch, ...saved }));
  }

  protected async editAnimation(event: Event): Promise<void> {
    event.stopPropagation();
    if ((await this.editor()?.saver.finish()) === false) return;
    const saved = await this.actions.editAnimation(this.shown());
    // Replaces the whole record, unlike `editSketch`, because the service has just fetched it from
    // the server.
    if (saved) this.shown.set(saved);
  }

  /**
   * Takes the record with which the form closes. Setting it also makes `isPrivate` follow the
   * record again, whatever the form had set.
   */
  protected closeEdit(sketch: Sketch): void {
    this.editTextMode.set(false);
    this.shown.set(sketch);
  }

  /**
   * Uses `isPrivate` instead of the record, so the explanation fits the state that the open form
   * shows.
   */
  protected explainWhy(): void {
    this.actions.explainAccess({ privateContent: this.isPrivate() });
  }
}
