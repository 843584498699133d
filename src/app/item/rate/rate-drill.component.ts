import { Component, DestroyRef, ElementRef, inject, input, signal } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { bindDraft } from '../../account/text-drafts.service';
import { UserAccountService } from '../../account/user-account.service';
import { focusWhenReady } from '../../core/focus/opened';
import { notSaved } from '../../core/http/send-and-confirm';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import { DrillThumbComponent } from '../../ui/cards/drill-thumb.component';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { injectErrorMessage } from '../../ui/error-message';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { askBeforeLoss, closeByKey, injectClose } from '../../ui/modal/own-overlay';
import { isNarrow } from '../../ui/screen-width';
import { STARS } from '../../ui/stars';
import { textLength } from '../../ui/text-length';
import { drillId, drillTitle } from '../drill-fields';
import { UserFavouritesService } from '../favourites/user-favourites.service';

/**
 * Result of the dialog. With `sendComment`, the comment typed before can be sent; with
 * `updateComments`, a new comment was saved here.
 */
export interface RateResult {
  sendComment?: true;
  updateComments?: true;
}

const BLINK = 200;

/** Lets the user rate a drill or sketch with one to five stars and then write a comment. */
@Component({
  selector: 'app-rate-drill',
  imports: [
    DrillThumbComponent,
    FormField,
    IconComponent,
    BusyTextComponent,
    ProfileThumbComponent,
    SketchThumbComponent,
    TextBoxComponent,
    TranslatePipe,
  ],
  templateUrl: './rate-drill.component.html',
  styleUrls: ['./rate-dialog.scss', './rate-drill.component.scss'],
})
export class RateDrillComponent {
  private readonly favourites = inject(UserFavouritesService);
  private readonly close = injectClose<RateResult>();
  private readonly destroyRef = inject(DestroyRef);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  readonly drill = input<IDrill>();
  readonly customPractice = input<CustomPracticeBean>();
  /** The user has already typed a comment, so the dialog asks only for the rating. */
  readonly afterComment = input(false);

  protected readonly drillTitle = drillTitle;
  protected readonly user = inject(UserAccountService).currentUser().user;
  protected readonly stars = STARS;
  protected readonly rating = signal(0);
  /** Number of stars highlighted by the pointer, or while the rating is saved. */
  protected readonly lit = signal(0);
  protected readonly saving = signal(false);
  protected readonly errorMessage = injectErrorMessage();
  protected readonly form = form(signal({ commentText: '' }), (fields) =>
    textLength(fields.commentText, 'Comment', 6, 200, true),
  );
  private readonly draft = bindDraft(this.form.commentText().value, () => {
    const [drill, sketch] = [this.drill(), this.customPractice()];
    if (this.afterComment()) return undefined;
    return `comment on rated ${drill ? `drill ${drillId(drill)}` : `item ${sketch?.customPracticeId}`}`;
  });
  private newRating = 0;
  private blinking: ReturnType<typeof setInterval> | undefined;

  constructor() {
    askBeforeLoss(() => !!this.rating() && !!this.form.commentText().value(), 'sent');
    closeByKey(() => this.close());
    this.destroyRef.onDestroy(() => clearInterval(this.blinking));
  }

  protected leaveStar(star: number): void {
    if (this.lit() === star) this.lit.set(0);
  }

  async rateMe(score: number): Promise<void> {
    if (this.newRating) return;
    this.newRating = score;
    this.errorMessage.show('');
    this.blinking = setInterval(() => this.lit.set(this.lit() === score ? 0 : score), BLINK);
    const saving = this.favourites
      .rateDrill(this.drill(), this.customPractice(), score, this.afterComment())
      .then(
        () => undefined,
        (error) => notSaved(error, 'rating'),
      );
    if (this.afterComment()) await this.close({ sendComment: true });
    const problem = await saving;
    if (problem) this.errorMessage.show(problem);
    else if (!this.afterComment()) this.askForComment(score);
    clearInterval(this.blinking);
    this.lit.set(0);
    this.newRating = 0;
  }

  /**
   * Replaces the stars by the comment form and moves the focus to its field. On a phone, the form
   * itself gets the focus, because the keyboard would cover half of the screen.
   */
  private askForComment(score: number): void {
    this.rating.set(score);
    const selector = isNarrow() ? 'form' : 'textarea';
    focusWhenReady(() => this.host.querySelector<HTMLElement>(selector) ?? undefined);
  }

  async postComment(event?: Event): Promise<void> {
    event?.preventDefault();
    if (this.form().invalid() || this.saving()) return;
    this.saving.set(true);
    this.errorMessage.show('');
    const [drill, sketch] = [this.drill(), this.customPractice()];
    try {
      await this.draft.send((text) => this.favourites.commentDrill(drill, sketch, text));
      await this.close({ updateComments: true });
    } catch (error) {
      // If the dialog has closed, `bindDraft` shows a message instead.
      if (!this.destroyRef.destroyed) this.errorMessage.show(notSaved(error, 'comment'));
    } finally {
      this.saving.set(false);
    }
  }

  cancel(): Promise<boolean> {
    return this.close({ sendComment: true });
  }

  /** On a phone, moves the dialog directly above the keyboard while the user writes. */
  protected dock(isWriting: boolean): void {
    const isDocked = isWriting && isNarrow();
    this.host.closest('ion-modal')?.classList.toggle('alignBottom', isDocked);
  }
}
