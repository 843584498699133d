import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import type { AutoSaveForm } from '../../account/auto-save-form';
import { injectUser } from '../../account/signed-in';
import { TextDraftsService } from '../../account/text-drafts.service';
import { isOwn } from '../../account/user-record';
import { focusedField } from '../../core/focus/in-use';
import { focusWhenReady } from '../../core/focus/opened';
import { loadWhenWanted } from '../../core/load-when-wanted';
import type { Person } from '../../core/records/person';
import { CounterService } from '../../engagement/counter.service';
import { FolderUtilsService } from '../../folders/folder-utils.service';
import { FoldersService } from '../../folders/folders.service';
import { followNews } from '../../folders/item-news';
import { ItemPage } from '../../item/item-page';
import { CameByComponent } from '../../item/notification/came-by.component';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { PageBarComponent } from '../../item/page-bar/page-bar.component';
import { shownRecord } from '../../item/shown-record';
import { SavedPlanService } from '../../planner/saved-plan.service';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { ScrollVanishDirective } from '../../ui/directives/scroll-vanish.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { injectWidth } from '../../ui/own-width';
import { PageMessageComponent } from '../../ui/page-message.component';
import { CapitalizeWordsPipe } from '../../ui/pipes/capitalize-words.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import { injectNavigations } from '../../ui/route-params';
import type { MoreProps, SlideRenderedEvent } from '../../viewer/content-item';
import { reportSlide } from '../../viewer/report-slide';
import { PlanSharingService } from '../plan-sharing.service';
import { planIdIn, type PlanSummary } from '../published-plan';
import { SharedCommentsComponent } from '../shared-comments.component';
import { PlanActionsService } from './plan-actions.service';
import { PlanPageService } from './plan-page.service';
import { PlanVoices } from './plan-voices';
import { SessionCommentsComponent } from './session-comments.component';
import { PlanStaffService } from './staff/plan-staff.service';
import { StarLevelsComponent } from './star-levels.component';
import { amongOwn, buttonsFor, isDocument, isNarrowPage } from './summary-rules';
import { draftKeyOf, type PlanTexts } from './texts/plan-texts';
import { SessionEditTextComponent } from './texts/session-edit-text.component';

/** The page of one plan: its description, ratings, comments, and the buttons to open it. */
@Component({
  selector: 'app-session-summary',
  imports: [
    CapitalizeWordsPipe,
    CleanTextPipe,
    CommunityProfileComponent,
    IconComponent,
    IonContent,
    NgTemplateOutlet,
    CameByComponent,
    PageBarComponent,
    PageMessageComponent,
    ScrollVanishDirective,
    SharedCommentsComponent,
    SessionCommentsComponent,
    SessionEditTextComponent,
    SessionThumbComponent,
    StarLevelsComponent,
    StarRowComponent,
    TranslatePipe,
  ],
  // Take slides out of view away from the keyboard and screen readers.
  host: { '[inert]': '!render()' },
  templateUrl: './session-summary.component.html',
  styleUrl: './session-summary.component.scss',
})
export class SessionSummaryComponent {
  private readonly counter = inject(CounterService);
  private readonly folders = inject(FolderUtilsService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly textDrafts = inject(TextDraftsService);
  private readonly pages = inject(PlanPageService);
  private readonly staff = inject(PlanStaffService);
  protected readonly actions = inject(PlanActionsService);
  protected readonly saved = inject(SavedPlanService);
  protected readonly sharing = inject(PlanSharingService);
  private readonly close = injectClose();

  readonly session = input<PlanSummary>();
  readonly moreProps = input<MoreProps>();
  /** The notification that opened this page. */
  readonly not = input<InteractionNotification>();
  /** Whether this slide is in view. Only then does it load data and report itself. */
  readonly render = input(true);
  readonly inVScroller = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();

  protected readonly props = computed((): MoreProps => this.moreProps() ?? {});
  protected readonly page = new ItemPage(this.props);
  private readonly shownId = computed(() =>
    this.render() ? this.session()?.sessionEntityId : undefined,
  );
  /** The record that was passed in, later the whole plan. */
  protected readonly plan = shownRecord(this.session, withTitle);
  private readonly user = injectUser();
  protected readonly isStaff = computed(() => !!this.user().user?.adminAccess);
  protected readonly isOwner = computed(() => isOwn(this.plan() ?? {}, this.user()));
  private readonly width = injectWidth();
  protected readonly isMobile = computed(() => isNarrowPage(this.width() || innerWidth));
  protected readonly buttons = computed(() =>
    buttonsFor(this.plan()!, this.props(), this.isMobile()),
  );
  /** Whether the plan's pages are in landscape format. */
  protected readonly isLandscape = computed(() => /landscape/i.test(this.plan()?.template ?? ''));
  /** Whether to show the author, because the plan is neither public nor the user's own. */
  protected readonly isForeign = computed(() => {
    const session = this.session();
    if (!session?.authorId || session.publishedSessionUrl || session.canView === true) return false;
    return !amongOwn(this.props()) && !isOwn(session, this.user());
  });
  /** The author of such a plan, once they have loaded. */
  protected readonly showOwnerInfo = signal<Person | undefined>(undefined);

  /** Whether the user is editing the plan's texts. */
  protected readonly editSummary = signal(false);
  /** Number of times that staff have requested a new picture of the first page. */
  protected readonly doThumbnail = signal(0);
  protected readonly voices = new PlanVoices(
    computed(() => (this.plan()?.publishedSessionUrl ? this.shownId() : undefined)),
    computed(() => (this.props().fromFolders ? this.shownId() : undefined)),
  );
  /** Id of the document whose conversations are open. */
  protected readonly chatDocumentId = signal<number | undefined>(undefined);

  /** Only those who may edit the texts load their editor, which is large. */
  protected readonly hasEditor = loadWhenWanted(
    () => import('./texts/session-edit-text.component'),
    () => this.isOwner() || this.isStaff(),
  );
  private readonly editor = viewChild<{ saver: AutoSaveForm<PlanTexts> }>('textEditor');
  private readonly content = viewChild(IonContent, { read: ElementRef });
  protected readonly scrollArea = computed<HTMLIonContentElement | undefined>(
    () => this.content()?.nativeElement,
  );

  constructor() {
    reportSlide(this.render, this.slideRendered, () => ({
      heading: this.plan()?.title || 'Untitled',
      scrollArea: this.scrollArea(),
      contentType: 'session',
    }));
    // This page stays open below the plan editor, so it has to follow what is saved there.
    inject(FoldersService)
      .changedPlans.pipe(takeUntilDestroyed())
      .subscribe((changed) => {
        if (isSame(changed, this.plan())) this.updatePlan(changed);
      });
    injectNavigations().subscribe((address) => {
      const planId = address.startsWith('/app/plans/') && planIdIn(address.split('?')[0]);
      // A notification about a new comment may lead to the plan that is already open.
      if (planId && this.render() && planId === this.plan()?.sessionEntityId) this.voices.renew();
    });
    followNews({
      opened: this.session,
      folder: () => (this.props().fromFolders ? this.session()?.sessionFolderId : undefined),
      find: ({ sessions = [] }, { sessionEntityId: id }) =>
        sessions.find((one) => Number(one.sessionEntityId) === Number(id)),
      isEdited: this.editSummary,
      show: (changes) => this.plan.update((plan) => plan && { ...plan, ...changes }),
    });
    effect(() => {
      const session = this.session();
      if (this.render() && session) untracked(() => this.activate(session));
    });
    effect(() => {
      const session = this.session();
      if (!this.render() || !session || !this.textDrafts.owner()) return;
      // Reopen the editor with texts that could not be saved last time.
      const unsavedTexts = untracked(() => this.textDrafts.read(draftKeyOf(session)));
      if (unsavedTexts) untracked(() => void this.edit(session));
    });
  }

  private activate(session: PlanSummary): void {
    this.counter.countingSession();
    if (session.publishedSessionUrl) void this.loadWhole(session);
    else if (this.isForeign()) void this.findAuthor(session);
  }

  /** Loads the whole plan, because lists and feeds contain only some of its fields. */
  private async loadWhole(session: PlanSummary): Promise<void> {
    const whole = await this.pages.read(session);
    if (whole && session === this.session()) this.plan.update((plan) => ({ ...plan, ...whole }));
  }

  private async findAuthor(session: PlanSummary): Promise<void> {
    this.showOwnerInfo.set(await this.pages.authorOf(session));
  }

  protected async viewSession(plan: PlanSummary): Promise<void> {
    // Save first, because the plan editor loads the plan from the server.
    if ((await this.editor()?.saver.finish()) === false) return;
    let isDeleted = false;
    const deletions = this.folders.deletedPlans.subscribe((one) => {
      isDeleted ||= isSame(one, plan);
    });
    await this.actions.viewSession(plan).finally(() => deletions.unsubscribe());
    if (isDeleted) this.leaveDeleted(plan);
  }

  /** Opens the plan, which has the conversations beside it. Those about a document show here. */
  protected viewAndChat(plan: PlanSummary): void {
    this.voices.hasUnread.set(false);
    if (!isDocument(plan)) return void this.viewSession(plan);
    this.chatDocumentId.set(this.shownId());
    focusWhenReady(() => this.host.querySelector<HTMLElement>('.bubble') ?? undefined);
  }

  protected async options(event: Event, plan: PlanSummary): Promise<void> {
    // Plans of a group are shared by their public link, but documents only by mail.
    const hasLink = this.props().sportHub && plan.publishId && !isDocument(plan);
    const link = hasLink && `/published/${plan.publishId}`;
    const shown = link ? { ...plan, publishedSessionUrl: link } : plan;
    const isGone = await this.actions.options(event, shown, this.isOwner());
    if (isGone) this.leaveDeleted(plan);
  }

  /** Returns to the list, or closes the dialog if the plan was opened in one. */
  private leaveDeleted(plan: PlanSummary): void {
    // The user may have opened something else during a slow deletion.
    if (!isSame(plan, this.plan()) || !this.host.checkVisibility()) return;
    if (this.page.canReturnToList()) this.page.leave();
    else void this.close();
  }

  protected async adminEdit(event: Event, plan: PlanSummary): Promise<void> {
    const wish = await this.staff.open(event, plan);
    if (wish === 'view') await this.viewSession(plan);
    else if (wish === 'editSummary') await this.edit(plan);
    else if (wish === 'newThumbnail') await this.saved.refreshLists(plan.sessionEntityId);
    else if (wish === 'makeThumbnail') this.doThumbnail.update((wishes) => wishes + 1);
  }

  protected async edit(plan: PlanSummary): Promise<void> {
    const whole = await this.pages.readForEditing(plan);
    if (!whole) return;
    this.updatePlan(whole);
    this.editSummary.set(true);
  }

  protected closeEdit(): void {
    this.editSummary.set(false);
    const field = focusedField();
    // The editor closes once its texts are saved. The user may be writing elsewhere by then.
    if (field && !this.host.contains(field)) return;
    const openers = '[aria-label="Edit the texts"], [aria-label="Staff tools"]';
    focusWhenReady(() => this.host.querySelector<HTMLElement>(openers) ?? undefined);
  }

  private updatePlan(changes: PlanSummary): void {
    this.plan.update((plan) => ({ ...plan, ...changes }));
  }
}

/** Some lists hold the id as text. */
const isSame = (one: PlanSummary, other: PlanSummary | undefined): boolean =>
  Number(one.sessionEntityId) === Number(other?.sessionEntityId);

function withTitle(session: PlanSummary | undefined): PlanSummary | undefined {
  if (!session?.sessionTitle || session.title) return session;
  return { ...session, title: session.sessionTitle };
}
