/*
 * Looks up a prompt by its type in one table, shows its text and icons, and records that it was
 * shown. The template reads the entry through `shown`, which swaps in a shorter version for
 * pupils, while `ngOnInit` takes the names to record straight from the table. A listener on the
 * whole document closes the bubble and lives as long as the component.
 */
import { Component, computed, DOCUMENT, inject, input, type OnInit } from '@angular/core';
import { DestroyRef } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { AnalyticsService } from '../../core/analytics.service';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { UserHistory } from '../user-history.service';
import type { PromptType } from './prompt-rules';

interface Prompt {
  heading: string;
  /**
   * The template tracks lines and icons by their value, so neither list should contain the same
   * entry twice.
   */
  lines: string[];
  /**
   * May be empty. With no icons and no `clipboard`, as in `multipleSports`, the template leaves
   * out the whole row.
   */
  icons: IconName[];
  /** Adds a picture of the clipboard after the icons. */
  clipboard?: true;
  /**
   * Analytics event to log when the bubble opens. Prompts without one, such as `favourite`, aren't
   * logged here.
   */
  event?: string;
  /**
   * Action to note in the user's history, independent of `event`: `multipleSports` has only an
   * event, `useClipboard` only an action.
   */
  action?: string;
}

/**
 * The `Record` type makes the compiler demand an entry for every prompt type, so a lookup by
 * `type()` needs no fallback.
 */
const PROMPTS: Record<PromptType, Prompt> = {
  normal: {
    heading: 'Use this drill',
    lines: ['Favourite it for later, share with others, add to clipboard and more...'],
    icons: ['fas-thumbs-up', 'fas-comments', 'fas-share'],
    clipboard: true,
    event: 'shown_prompt_interaction',
    action: 'seenInteractionToolTip',
  },
  askQuestion: {
    heading: 'Got a query?',
    lines: ['Click to ask for assistance with this drill.'],
    icons: ['fas-comments', 'fas-question'],
    event: 'shown_ask_question_with_drill_tip',
    action: 'shownAskQuestionToolTip',
  },
  useClipboard: {
    heading: 'Create a session',
    lines: ['Add this drill to your clipboard to start planning your next session.'],
    icons: [],
    clipboard: true,
    action: 'shownClipToolTip',
  },
  multipleSports: {
    heading: 'Multiple sports?',
    lines: ['Click here to choose between them.'],
    icons: [],
    event: 'shown_multiple_sports_tip',
  },
  search: {
    heading: 'Search the Kestrova library!',
    lines: ['The fastest way to find every drill, session plan and answer you need.'],
    icons: ['fas-search'],
    event: 'shown_search_tip',
    action: 'shownSearchToolTip',
  },
  favourite: {
    heading: 'Your favourites and folders live here!',
    lines: [
      'Favourite a drill to save them for later.',
      'The plans or drills you create will be stored in your folders.',
    ],
    icons: ['fas-thumbs-up', 'fas-folder-open'],
    action: 'shownFavouritesToolTip',
  },
};

/** Pupils can neither favourite nor share drills. */
const FOR_PUPILS: Prompt = { ...PROMPTS.normal, lines: ['Add it to your clipboard.'], icons: [] };

/** A bubble that points at a feature the user hasn't found yet. Any press closes it. */
@Component({
  selector: 'app-popover-prompt',
  imports: [IconComponent],
  template: `
    @let prompt = shown();
    <h2>{{ prompt.heading }}</h2>
    @for (line of prompt.lines; track line) {
      <p>{{ line }}</p>
    }
    @if (prompt.icons.length || prompt.clipboard) {
      <div class="icons">
        @for (icon of prompt.icons; track icon) {
          <app-icon [name]="icon" />
        }
        @if (prompt.clipboard) {
          <img src="assets/gfx/clipboard-prompt.png" alt="" />
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      padding: var(--space-3) var(--space-4);
      font-size: var(--text-s);
      gap: var(--space-1);
    }

    h2 {
      font-size: var(--text-m);
    }

    .icons {
      display: flex;
      align-items: center;
      margin-top: var(--space-1);
      color: var(--brand-text);
      font-size: var(--text-l);
      gap: var(--space-3);
    }

    img {
      height: 24px;
    }

    ::ng-deep ion-popover.popover-prompt {
      --width: 216px;
      --box-shadow: var(--shadow);
      --background: var(--card);

      @media (width >= 768px) {
        &:not(.search-tool-tip)::part(content) {
          margin-left: -81px;
        }
      }
    }
  `,
})
export class PopoverPromptComponent implements OnInit {
  /**
   * A required input can't be read in the constructor yet. That is why the recording waits for
   * `ngOnInit` and `shown` is computed lazily.
   */
  readonly type = input.required<PromptType>();

  private readonly analytics = inject(AnalyticsService);
  private readonly userHistory = inject(UserHistory);
  /**
   * Read once, when the bubble is created.
   */
  private readonly isPupil = !!inject(UserAccountService).currentUser().user?.isStudentUser;
  /**
   * Only `normal` has a version for pupils. A pupil who gets `search`, for example, sees the same
   * text as everyone else.
   */
  protected readonly shown = computed(() =>
    this.isPupil && this.type() === 'normal' ? FOR_PUPILS : PROMPTS[this.type()],
  );

  constructor() {
    const close = injectClose();
    const page = inject(DOCUMENT);
    // Kept in a constant because `removeEventListener` needs the very same function that was
    // added.
    const onPress = (): void => void close();
    // Listens on the document, so that presses outside the bubble count too.
    page.addEventListener('mousedown', onPress);
    // Without this, each bubble would leave a listener behind that calls `close` on later presses.
    inject(DestroyRef).onDestroy(() => page.removeEventListener('mousedown', onPress));
  }

  ngOnInit(): void {
    // Reading the table instead of `shown` makes no difference for pupils: their version is a copy
    // of `normal` that changes only the lines and icons, so its event and action are the same.
    const { event, action } = PROMPTS[this.type()];
    if (event) this.analytics.logEvent(event);
    if (action) this.userHistory.note(action);
  }
}
