/*
 * Offers the actions that fit a question, an answer or a comment, and closes with the one chosen.
 * The inputs form one item, whose kind filters two fixed lists of entries, one for everybody and
 * one for staff. `go` only hands the choice back to whoever opened the menu. Asking the bot and
 * copying a prompt are different: they are carried out here and don't close the menu themselves.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { UserAccount } from '../../../account/user-details';
import { AlertService } from '../../../core/alert.service';
import { writeClipboard } from '../../../core/device/clipboard';
import { shareRunningCall } from '../../../core/share-running-call';
import type { Sport } from '../../../core/sports/sport-definition';
import { ToastService } from '../../../core/toast.service';
import { SectionServices } from '../../../frame/sections';
import type { IconName } from '../../../ui/icon/icon-name';
import { IconComponent } from '../../../ui/icon/icon.component';
import { injectClose } from '../../../ui/modal/own-overlay';
import { htmlToText } from '../../../ui/texts';
import {
  type AnswerThread,
  type ForumMessage,
  type ForumMessageComment,
  isReported,
} from '../../answer-thread';
import { questionPrompt } from './question-prompt';
import { type ItemKind, kindOf, questionText, recordsOf } from './thread-item';

/**
 * The result with which the menu closes. An entry in one of the lists below is needed for a choice
 * to be offered.
 */
export type ThreadChoice =
  | 'share'
  | 'report'
  | 'republishPublic'
  | 'republish'
  | 'republishAll'
  | 'deleteThread'
  | 'deleteAnswer'
  | 'deleteComment'
  | 'clearFlags'
  | 'edit'
  | 'changeSportCategory';

/**
 * One row of the menu, along with the rule for where it appears.
 */
interface Entry {
  choice: ThreadChoice;
  icon: IconName;
  text: string;
  more?: string;
  /** The kinds of items that have this entry; all if absent. */
  of?: ItemKind[];
}

/**
 * An answer or a comment gets only "Report" from this list, a question gets both entries.
 */
const FOR_ALL: Entry[] = [
  { choice: 'share', icon: 'far-share-alt', text: 'Share', of: ['Question'] },
  { choice: 'report', icon: 'far-flag-alt', text: 'Report', more: 'spam, abuse' },
];

/**
 * Each kind has its own delete entry, so no item shows more than one. "Clear Flags" names no kind
 * and thus passes the first filter; `forStaff` then decides on it.
 */
const FOR_STAFF: Entry[] = [
  { choice: 'republishPublic', icon: 'far-sync-alt', text: 'Republish Public', of: ['Question'] },
  { choice: 'republish', icon: 'far-sync-alt', text: 'Republish', of: ['Question'] },
  { choice: 'republishAll', icon: 'far-sync-alt', text: 'Republish Lists', of: ['Question'] },
  { choice: 'deleteThread', icon: 'far-trash-alt', text: 'Delete Question', of: ['Question'] },
  { choice: 'deleteAnswer', icon: 'far-trash-alt', text: 'Delete Answer', of: ['Answer'] },
  { choice: 'deleteComment', icon: 'far-trash-alt', text: 'Delete Comment', of: ['Comment'] },
  { choice: 'clearFlags', icon: 'far-flag-alt', text: 'Clear Flags' },
  { choice: 'edit', icon: 'far-edit', text: 'Edit', of: ['Question', 'Answer'] },
  {
    choice: 'changeSportCategory',
    icon: 'far-edit',
    text: 'Change Sport / Category',
    of: ['Question'],
  },
];

/** Menu of a question, an answer or a comment. It closes with the chosen action. */
@Component({
  selector: 'app-answers-options',
  imports: [IconComponent],
  templateUrl: './answers-options.component.html',
  styleUrl: '../../../ui/menu-list.scss',
})
export class AnswersOptionsComponent {
  private readonly alerts = inject(AlertService);
  private readonly close = injectClose<ThreadChoice>();
  private readonly sections = inject(SectionServices);
  private readonly texts = inject(TranslateService);
  private readonly toasts = inject(ToastService);

  readonly thread = input.required<AnswerThread>();
  readonly sport = input<Sport>();
  readonly adminAccess = input(false);
  readonly message = input<ForumMessage>();
  readonly comment = input<ForumMessageComment>();
  /** The author of the item. */
  readonly targetUser = input<Partial<UserAccount>>();

  /**
   * Bundles the inputs in the shape that `kindOf` and `recordsOf` take, so that both judge the
   * same item.
   */
  private readonly item = computed(() => ({
    thread: this.thread(),
    message: this.message(),
    comment: this.comment(),
  }));
  protected readonly forAll = computed(() => this.offered(FOR_ALL));
  /**
   * "Clear Flags" needs at least one reported record. An answer without reports is therefore left
   * with "Delete Answer" and "Edit".
   */
  protected readonly forStaff = computed(() =>
    this.offered(FOR_STAFF).filter(
      ({ choice }) => choice !== 'clearFlags' || recordsOf(this.item()).some(isReported),
    ),
  );

  /**
   * Keeps the order of the list, so the order of the constants is the order on screen.
   */
  private offered(entries: Entry[]): Entry[] {
    const kind = kindOf(this.item());
    return entries.filter(({ of }) => !of || of.includes(kind));
  }

  protected go(event: Event, choice: ThreadChoice): void {
    // Keeps the click from reaching handlers on the elements around the entry.
    event.stopPropagation();
    void this.close(choice);
  }

  protected async askBot(): Promise<void> {
    // If the section or its channel is missing, the question is dropped without a message.
    const channel = (await this.sections.get('recentSearches'))?.botInstructions;
    const question = htmlToText(questionText(this.thread()));
    const sport = this.sport();
    // Receivers must accept two shapes: an object if the sport is known, otherwise the bare text.
    channel?.next(sport ? { question, sport } : question);
  }

  /** Ignores further taps while the dialog is open. */
  protected readonly copyPrompt = shareRunningCall(() => this.askHowToCopy());

  /**
   * Lets the user choose between two versions of the prompt. `copy(true)` and `copy(false)` merely
   * create the handlers while the dialog is being set up; the prompt is composed when a button is
   * pressed.
   */
  private async askHowToCopy(): Promise<void> {
    // Copy in the handler, because Safari only allows it right after a press.
    const copy = (withInstructions: boolean) => () =>
      void this.copy(questionPrompt(this.thread(), withInstructions));
    await this.alerts.open({
      header: 'Using Kestrova Bot or ChatGPT',
      message: 'with or without the addition prompts?',
      buttons: [
        { text: 'With', handler: copy(true) },
        { text: 'Without', handler: copy(false) },
      ],
    });
  }

  /**
   * Copies a text or a number and reports the outcome in a toast. Undefined is copied as an empty
   * text, whereas the number 0 is kept and copied as "0".
   */
  protected async copy(text: string | number | undefined): Promise<void> {
    // A failed write is turned into a message as well, so the caller needs no error handling for
    // it.
    const outcome = await writeClipboard(`${text ?? ''}`).then(
      () => this.texts.instant('copiedToClipboard') as string,
      () => 'It could not be copied',
    );
    void this.toasts.presentToast(outcome);
  }
}
