/*
 * Runs the menu for one drill or sketch: it works out the entries and the user's marks, carries
 * out what is tapped and closes with a result that tells the page what is left to do. The inputs
 * feed the computed `item` and `situation`, from which title, entries and marks follow. A tapped
 * entry goes through `choose` to a method that hands the item to a service, closes the menu or
 * does both. With `clipboardTutSample` set, the menu plays a demonstration instead of recording
 * that it was opened.
 */
import { Component, computed, DestroyRef, inject, input, type OnInit, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { injectSport } from '../../account/signed-in';
import { UserAccountService } from '../../account/user-account.service';
import { isPupil } from '../../account/user-record';
import { escapeHtml } from '../../core/compare';
import { tidyDescription } from '../../core/general-utils.service';
import { failureMessage } from '../../core/http/send-and-confirm';
import type { IDrill } from '../../core/records/drill';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { injectErrorMessage } from '../../ui/error-message';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { injectClose } from '../../ui/modal/own-overlay';
import { AddTargetsService } from '../add-targets.service';
import { canAttach } from '../attachable';
import type { DescribedSketch } from '../description/described-item';
import { drillTitle } from '../drill-fields';
import { UserFavouritesService } from '../favourites/user-favourites.service';
import { RateDrillComponent, type RateResult } from '../rate/rate-drill.component';
import { ReportService } from '../report/report.service';
import { ItemActionsService } from './item-actions.service';
import { hasQuickActions, menuEntries, type MenuEntry } from './menu-entries';
import { marksOf, type MenuItem, type WholeDrill } from './menu-item';
import { ShareItemService } from './share-item.service';

/** What the page has to do after the menu has closed. */
export interface InteractionResult {
  scrollToComments?: true;
  openCat?: true;
  copyImage?: true;
  /**
   * Set after a rating that changed the comments: at once in a popover, otherwise when
   * `closeInteractions` runs.
   */
  updateComments?: true;
}

/** Text and icon of each entry. A dot marks entries that add the item to an open draft or plan. */
const ENTRIES: Record<MenuEntry, { text: string; icon: IconName; dot?: 'good' | 'plan' }> = {
  clipboard: { text: 'drill.intModal.clipboard', icon: 'fas-paste' },
  copy: { text: 'Copy', icon: 'far-copy' },
  share: { text: 'drill.intModal.share', icon: 'fas-share' },
  askQuestion: { text: 'drill.intModal.askQuestion', icon: 'far-question-circle' },
  addToQuestion: { text: 'Add To Question', icon: 'far-question-circle', dot: 'good' },
  addToAnswer: { text: 'Add To Answer', icon: 'far-comment-lines', dot: 'good' },
  addToPlan: { text: 'drill.intModal.session', icon: 'fas-plans', dot: 'plan' },
  openInCategory: { text: 'Open in Category', icon: 'far-folder-open' },
  reportSketch: { text: 'Report Sketch', icon: 'far-flag-alt' },
};

/** The menu of everything that a coach can do with a drill or user-made item. */
@Component({
  selector: 'app-interaction-modal',
  imports: [DrillThumbComponent, IconComponent, IonSpinner, SketchThumbComponent, TranslatePipe],
  templateUrl: './interaction-modal.component.html',
  styleUrl: './interaction-modal.component.scss',
})
export class InteractionModalComponent implements OnInit {
  private readonly actions = inject(ItemActionsService);
  private readonly sharing = inject(ShareItemService);
  private readonly reports = inject(ReportService);
  private readonly favourites = inject(UserFavouritesService);
  private readonly addTargets = inject(AddTargetsService);
  private readonly overlays = inject(OverlayService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly close = injectClose<InteractionResult>();
  /**
   * Read once when the menu is created, so a later value of `currentUser` has no effect on an open
   * menu.
   */
  private readonly signedIn = inject(UserAccountService).currentUser();
  private readonly user = this.signedIn.user;

  readonly drill = input<IDrill>();
  readonly whole = input<WholeDrill>();
  readonly customPractice = input<DescribedSketch>();
  readonly isOwner = input(false);
  readonly inPopover = input(false);
  readonly showOpenInCat = input(false);
  readonly canCopy = input(false);
  /**
   * Drills for the clipboard's demonstration. If set, the menu highlights its clipboard button and
   * closes by itself.
   */
  readonly clipboardTutSample = input<IDrill[]>();

  /**
   * Callers set either `drill` or `customPractice`, so one of the two is undefined. The cast is
   * needed because separate inputs can't express this, and the code below tests `drill` or
   * `sketch` to find out which it has.
   */
  private readonly item = computed(
    () => ({ drill: this.drill(), sketch: this.customPractice() }) as MenuItem,
  );
  protected readonly title = computed(() => {
    const { drill, sketch } = this.item();
    return drill ? drillTitle(drill) : escapeHtml(sketch.title ?? '');
  });
  protected readonly description = computed(() =>
    tidyDescription(this.item().drill ?? this.item().sketch ?? {}),
  );
  /**
   * Gathers what `menuEntries` and `hasQuickActions` decide by. A missing `drill` is what makes
   * the item a sketch, and for a drill `canAttach` is asked about an empty object.
   */
  private readonly situation = computed(() => ({
    isSketch: !this.drill(),
    isOwner: this.isOwner(),
    isStudent: !!this.user?.isStudentUser,
    isPupil: isPupil(this.signedIn),
    canAttach: canAttach(this.customPractice() ?? {}, this.signedIn),
    canCopy: this.canCopy(),
    showOpenInCat: this.showOpenInCat(),
    hasQuestionDraft: this.addTargets.question(),
    hasAnswerDraft: this.addTargets.answer(),
    hasPlannerDraft: this.addTargets.plan(),
  }));
  protected readonly hasQuickActions = computed(() => hasQuickActions(this.situation()));
  /**
   * Keeps the order that `menuEntries` returns and adds text, icon and dot to each key.
   */
  protected readonly entries = computed(() =>
    menuEntries(this.situation()).map((key) => ({ key, ...ENTRIES[key] })),
  );
  /**
   * Undefined until the service first emits, so `marksOf` has to accept that.
   */
  private readonly userFavourites = toSignal(this.favourites.getUserFavourites());
  protected readonly marks = computed(() => marksOf(this.userFavourites(), this.item()));
  private readonly sport = injectSport();
  /**
   * A failure ends the waiting: `isUnknown` becomes false even if no favourites of the current
   * sport have arrived.
   */
  private readonly hasFailed = toSignal(this.favourites.hasFailed);
  /** Whether it is still unknown if the item is a favourite, and how it was rated. */
  protected readonly isUnknown = computed(
    () =>
      !!this.user &&
      !this.hasFailed() &&
      this.userFavourites()?.sportCodeId !== this.sport().sportCodeId,
  );

  protected readonly showTryThis = signal(false);
  protected readonly flashing = signal(false);
  protected readonly adding = signal(false);
  protected readonly doingFavourites = signal(false);
  protected readonly errorMessage = injectErrorMessage();
  /**
   * Remembers a changed comment while the menu stays open after rating, until `closeInteractions`
   * passes it on.
   */
  private hasNewComment = false;

  ngOnInit(): void {
    const drill = this.drill();
    // Favourites use `practiceVariantId`. This also changes the page's record, which is the same
    // object.
    if (drill?.pVId) drill.practiceVariantId = Number(drill.pVId);
    if (this.clipboardTutSample()) this.demonstrate();
    else this.actions.noteOpened(this.destroyRef, () => this.showTryThis.set(true));
  }

  /** Makes the clipboard button flash, then closes the menu. */
  private demonstrate(): void {
    // The button starts to flash after 1 second and the menu closes after 2.5, which leaves 1.5
    // seconds of flashing.
    const timers = [
      setTimeout(() => this.flashing.set(true), 1000),
      setTimeout(() => this.closeInteractions(), 2500),
    ];
    // If the menu goes away earlier, the timers must not fire, or the second would try to close a
    // menu that is already gone.
    this.destroyRef.onDestroy(() => timers.forEach(clearTimeout));
  }

  protected choose(entry: MenuEntry): void {
    // The `Record` type makes the compiler demand an action for a newly added entry. Both question
    // entries share one action and differ just in their label and dot.
    const choices: Record<MenuEntry, () => void> = {
      clipboard: () => this.addToClipboard(),
      copy: () => this.close({ copyImage: true }),
      share: () => this.share(),
      askQuestion: () => this.openQuestionMenu(),
      addToQuestion: () => this.openQuestionMenu(),
      addToAnswer: () => this.goToMyAnswer(),
      addToPlan: () => this.goToPlanner(),
      openInCategory: () => this.close({ openCat: true }),
      reportSketch: () => this.reportSketch(),
    };
    choices[entry]();
  }

  /**
   * Adds or removes the favourite mark, depending on the mark at the time of the tap. Drills and
   * sketches have separate service methods and ids. A failure is shown as a message and not thrown
   * to the caller.
   */
  async toggleFavourite(): Promise<void> {
    const { drill, sketch } = this.item();
    const { isFavourite } = this.marks();
    // A second tap while the first request is still running is ignored, as it would decide by a
    // mark that may be about to change.
    if (this.doingFavourites()) return;
    this.doingFavourites.set(true);
    this.errorMessage.show('');
    try {
      if (drill) {
        // `ngOnInit` has filled this from `pVId` if the record had one, for example '812' as the
        // number 812.
        const id = drill.practiceVariantId;
        if (isFavourite) await this.favourites.removeFromFavourites(id, drill);
        else await this.favourites.addToFavourites(id, drill);
      } else {
        const id = sketch.customPracticeId;
        if (isFavourite) await this.favourites.unFavThis(id, sketch);
        else await this.favourites.favThis(id, sketch);
      }
    } catch (error) {
      const refused = 'Your favourites were not changed. Please try again.';
      this.errorMessage.show(failureMessage(error, refused, 'your favourites were changed'));
    } finally {
      // Runs after a failure too, otherwise the guard above would block further attempts.
      this.doingFavourites.set(false);
    }
  }

  comment(): void {
    this.close({ scrollToComments: true });
  }

  /**
   * Opens the share sheet before the menu closes, because browsers allow it only during the tap.
   */
  share(): void {
    this.sharing.share(this.item());
    this.closeInteractions();
  }

  /**
   * Opens the rating dialog over the menu. If comments changed, a popover closes at once with that
   * result, while the other layout stays open and keeps the news in `hasNewComment`.
   */
  async rateDrill(): Promise<void> {
    const { data } = await this.overlays.open<RateResult>({
      component: RateDrillComponent,
      componentProps: { drill: this.drill(), customPractice: this.customPractice() },
      cssClass: 'rateDrillModal',
      backdropDismiss: false,
    });
    if (!data?.updateComments) return;
    if (this.inPopover()) this.close({ updateComments: true });
    else this.hasNewComment = true;
  }

  /**
   * The menu closes without waiting for the item to be added, which may first have to load the
   * complete drill. The service carries on by itself, and `adding` is reset whether it succeeds or
   * fails.
   */
  addToClipboard(): void {
    this.adding.set(true);
    this.closeInteractions();
    void this.actions
      .addToClipboard(this.item(), this.whole())
      .finally(() => this.adding.set(false));
  }

  openQuestionMenu(): void {
    this.close();
    void this.addTargets.give('question', this.item());
  }

  goToMyAnswer(): void {
    this.close();
    void this.addTargets.give('answer', this.item());
  }

  goToPlanner(): void {
    // Started before closing, so that the item is read and the loading of the complete drill
    // begins while the menu still exists. The remaining steps run on after it has closed.
    void this.addToPlan();
    this.closeInteractions();
  }

  /** The coach can copy the drill's texts to the plan, so these must be complete. */
  private async addToPlan(): Promise<void> {
    const { drill, sketch } = this.item();
    // A sketch has no loader and is given as it is.
    if (!drill) return this.addTargets.give('plan', { sketch });
    // Without a loader, or if it returns nothing, the drill at hand is used. The result 'left'
    // means that nothing is added to the plan.
    const whole = (await this.whole()?.()) ?? drill;
    if (whole !== 'left') await this.addTargets.give('plan', { drill: whole });
  }

  async reportSketch(): Promise<void> {
    const { sketch } = this.item();
    if (!sketch) return;
    const thanks = 'Thank you, the Sketch has been reported to the Kestrova Team.';
    // If `report` returns false, the sketch keeps its fields unchanged.
    if (!(await this.reports.report('Sketch', sketch, thanks))) return;
    // These fields are set on the object that was passed in, not on a copy.
    sketch.flaggedInappropriateMilliseconds = 1;
    sketch.flaggedInappropriate = String(Date.now());
  }

  closeInteractions(): void {
    // A popover needs no result here, because `rateDrill` has already closed it with
    // `updateComments`. Otherwise a changed comment is reported now, and without one the result is
    // undefined.
    this.close(!this.inPopover() && this.hasNewComment ? { updateComments: true } : undefined);
  }
}
