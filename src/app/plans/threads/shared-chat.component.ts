/*
 * Shows a conversation, sends new comments and keeps the list scrolled to its end while the user
 * is there. Everything on display is derived from the shared item by computed signals, so a change
 * to its comments flows through `rows` to the page and then to the effect that scrolls. That
 * effect and the observer of the list's size both go through `showEnd`, which obeys the `isAtEnd`
 * flag kept by `onScroll`. The typed text is bound to a draft, and sending goes through that
 * draft.
 */
import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  type Signal,
  signal,
  viewChild,
} from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { bindDraft } from '../../account/text-drafts.service';
import type { UserDetails } from '../../account/user-details';
import { ClockService } from '../../core/clock.service';
import { DateUtilsService } from '../../core/date-utils.service';
import { failureMessage } from '../../core/http/send-and-confirm';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { Person } from '../../core/records/person';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { SendButtonComponent } from '../../ui/fields/send-button.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { injectClose } from '../../ui/modal/own-overlay';
import { longest } from '../../ui/text-length';
import { SharedCommentsService, type SharedItem } from '../shared-comments.service';
import { chatRows } from './day-header';
import { NamePopoverComponent } from './name-popover.component';
import { peopleOf } from './thread-people';
import { ThreadPictureComponent } from './thread-picture.component';

const MAX_COMMENT_LENGTH = 2000;

/** A conversation about a plan between people who share it. */
@Component({
  selector: 'app-shared-chat',
  imports: [
    FormField,
    IconComponent,
    ProfileThumbComponent,
    SendButtonComponent,
    TextBoxComponent,
    ThreadPictureComponent,
  ],
  templateUrl: './shared-chat.component.html',
  styleUrl: './shared-chat.component.scss',
})
export class SharedChatComponent {
  /** A signal inside the input, so that new comments appear while the chat is open. */
  readonly sharedChat = input.required<Signal<SharedItem>>();
  readonly sessionEntityId = input.required<number>();
  readonly currentUser = input<UserDetails>({});
  readonly userRoleId = input(-1);
  readonly rndInt = input(1);

  private readonly comments = inject(SharedCommentsService);
  private readonly dates = inject(DateUtilsService);
  protected readonly close = injectClose();
  private readonly navigation = inject(NavWithParamsService);
  private readonly overlays = inject(OverlayService);

  private readonly today = inject(ClockService).today;
  /**
   * The first call reads the input and the second the signal inside it, so either of them changing
   * updates all that is derived from here.
   */
  private readonly item = computed(() => this.sharedChat()());
  protected readonly people = computed(() => peopleOf(this.item(), this.userRoleId()));
  /**
   * Takes the last of the others, the same person whom `peopleOf` returns as `imageUser` when
   * there are two people.
   */
  protected readonly firstNamedUser = computed(() => this.people().others.at(-1)?.fullName ?? '');
  /**
   * The user counts as well, so a group starts at three commenters.
   */
  protected readonly isGroup = computed(() => (this.item().commenters ?? []).length > 2);
  /**
   * This also depends on `today`: when the day changes, "Today" becomes "Yesterday" without a new
   * comment.
   */
  protected readonly rows = computed(() =>
    chatRows(this.item().comments, this.today(), (date) => this.dates.convertStringDate(date)),
  );
  protected readonly chat = form(signal({ commentText: '' }), ({ commentText }) => {
    required(commentText);
    longest(commentText, 'Comment', MAX_COMMENT_LENGTH);
  });
  /**
   * The key is passed as a function, because the required input can't be read yet while the fields
   * are being initialised.
   */
  private readonly typed = bindDraft(
    this.chat.commentText().value,
    () => `comment in conversation ${this.item().sharedItemId}`,
  );
  protected readonly busy = signal(false);
  protected readonly errorMessage = signal('');
  private readonly list = viewChild.required<ElementRef<HTMLElement>>('list');

  /** Whether the list stays at its end. It doesn't after the user has scrolled up to read. */
  private isAtEnd = true;
  /**
   * The list's previous `scrollTop`, from which `onScroll` tells the direction.
   */
  private lastTop = 0;

  constructor() {
    // No list has -1 rows, so the first run always goes on, even for an empty conversation. With
    // 12 comments the count goes from -1 to 12 and the list jumps to its end; a 13th is scrolled
    // to smoothly.
    let count = -1;
    afterRenderEffect(() => {
      const rows = this.rows();
      // Don't scroll when the comments were only marked as read.
      if (rows.length === count) return;
      const behavior = count < 0 ? 'instant' : 'smooth';
      count = rows.length;
      // The user's own comment brings the list back to its end, even after scrolling up. Comments
      // by others leave the reader in place.
      if (rows.at(-1)?.comment.creatorId === this.userRoleId()) this.isAtEnd = true;
      this.showEnd(behavior);
    });
    // The list's height changes when the dialog or keyboard opens and while the user types a long
    // comment.
    const sizes = new ResizeObserver(() => this.showEnd('instant'));
    // The list's element doesn't exist until the first render.
    afterNextRender(() => sizes.observe(this.list().nativeElement));
    inject(DestroyRef).onDestroy(() => sizes.disconnect());
  }

  private showEnd(behavior: ScrollBehavior): void {
    const { nativeElement: list } = this.list();
    if (this.isAtEnd) list.scrollTo({ top: list.scrollHeight, behavior });
  }

  protected onScroll(): void {
    const { scrollTop, scrollHeight, clientHeight } = this.list().nativeElement;
    // Only an upward move clears the flag. A smooth scroll to the end also passes through places
    // far from it, but its `scrollTop` grows, so the flag survives.
    if (scrollTop < this.lastTop) this.isAtEnd = false;
    // This has to come second: when the list gets shorter, `scrollTop` can drop although the end
    // is still in view. With a height of 1000, 400 of it visible and a `scrollTop` of 585, 15 px
    // remain, which counts as the end.
    if (scrollHeight - scrollTop - clientHeight < 20) this.isAtEnd = true;
    this.lastTop = scrollTop;
  }

  protected async sendComment(event: Event): Promise<void> {
    event.preventDefault();
    // `busy` stops a second submit from sending the comment twice while the first is under way.
    if (this.busy() || this.chat().invalid()) return;
    this.busy.set(true);
    this.errorMessage.set('');
    try {
      const roleId = Number(this.currentUser().user?.roleId);
      await this.typed.send((text) =>
        this.comments.addComment(this.sessionEntityId(), this.item(), roleId, text),
      );
      // Reached only after sending has succeeded; a failure goes straight to `catch`.
      this.chat().reset();
    } catch (error) {
      const refused = 'Your comment was not sent. Please try again.';
      this.errorMessage.set(failureMessage(error, refused, 'your comment was sent'));
    } finally {
      this.busy.set(false);
    }
  }

  protected async showMoreNames(event: Event): Promise<void> {
    const { imageUser, others } = this.people();
    if (!this.isGroup()) {
      // If there is only one commenter, `imageUser` is undefined and `openProfile` does nothing.
      this.openProfile(imageUser);
      return;
    }
    const componentProps = { otherNames: others };
    const names = { component: NamePopoverComponent, componentProps, cssClass: 'name-pop' };
    await this.overlays.open({ ...names, translucent: true }, event);
  }

  protected openProfile(user: Person | undefined): void {
    if (user) this.navigation.doNav({ profile: user.userAccountId }, { user });
  }
}
