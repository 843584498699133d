/*
 * Floats a card for the plan that `minimisedSubject` emits, and hands a tap to the planner's
 * `restore()`. The card has a thumbnail if the plan's id is above 0 or it contains a diagram, and
 * an icon otherwise. When the thumbnail reports a new picture, `showPicture` refreshes the lists
 * and puts the returned record into `pictured`, which then replaces the plan as the thumbnail's
 * input. Two further flags become host classes: one moves the card beside the draft buttons, the
 * other hides it on narrow screens.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AddAnswerService } from '../../answers/add-answer.service';
import { AskQuestionService } from '../../answers/ask-question.service';
import type { FolderPlan } from '../../folders/session-folder';
import { LEVELS, treeOf } from '../../plan/plan-tree';
import { SessionEntityBean } from '../../plan/session-plan';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { SanitiseTextPipe } from '../../ui/pipes/sanitise-text.pipe';
import { PlannerUtilService } from '../planner-util.service';
import { SavedPlanService } from '../saved-plan.service';
import { ScrollBelowDirective } from './scroll-below.directive';

/** Index of the diagrams' level in a plan. */
const DIAGRAM = LEVELS.length - 1;

/** Shows the minimised plan at the bottom of every page. A tap opens it again. */
@Component({
  selector: 'app-minimised-session',
  imports: [IconComponent, SanitiseTextPipe, SessionThumbComponent],
  hostDirectives: [ScrollBelowDirective],
  host: { '[class.beside-drafts]': 'hasDraft()', '[class.away]': 'isInTheWay()' },
  template: `
    @if (plan(); as plan) {
      <button type="button" (click)="planner.restore()">
        @if (plan.sessionEntityId > 0 || hasDiagrams()) {
          <app-session-thumb
            [session]="pictured() ?? plan"
            size="b"
            [createIfEmpty]="true"
            (newThumbnail)="showPicture(plan)"
          />
        } @else {
          <app-icon name="fas-plans" />
        }
        <span class="words">
          <span class="visually-hidden">Back to your plan: </span>
          <b>{{ plan.title || 'Untitled' }}</b>
          @if (plan.purpose | sanitiseText; as purpose) {
            <small [innerHTML]="purpose"></small>
          }
        </span>
      </button>
    }
  `,
  styles: `
    :host {
      position: fixed;
      z-index: 20;
      /* Above the page's bottom bar and its button. */
      bottom: calc(72px + env(safe-area-inset-bottom));
      left: calc(var(--rail) + 1em);
    }

    /* Beside the buttons that lead back to a question or an answer. */
    :host(.beside-drafts) {
      left: 13em;
    }

    /*
     * Above the phone's floating menu, which itself moves up for the bar at the bottom of a drill.
     */
    @media (width < 768px) {
      :host,
      :host(.beside-drafts) {
        bottom: calc(8em + env(safe-area-inset-bottom));
        left: 1em;
      }
    }

    @media (width < 768px) {
      :host(.away) {
        display: none;
      }
    }

    :host-context(.keyboardOpen) {
      display: none;
    }

    /* In low windows, between the floating menu and the buttons of the page. */
    @media (480px <= width < 768px) and (height < 500px) {
      :host {
        bottom: calc(var(--space-2) + env(safe-area-inset-bottom));
        left: 84px;
      }

      :host(.beside-drafts) {
        bottom: calc(var(--space-2) + env(safe-area-inset-bottom));
        left: 13em;
      }
    }

    /*
     * Lists leave this room at their end, so that nothing in them stays below the card, or below the
     * buttons that lead back to a draft.
     */
    ::ng-deep body:has(app-minimised-session > button, app-back-to-question > button) {
      --list-end: 160px;

      @media (width < 768px) and (height >= 500px) {
        --list-end: 210px;
      }
    }

    button {
      display: flex;
      width: 230px;
      min-height: 76px;
      align-items: center;
      gap: var(--space-3);
      padding: var(--space-2);
      border: 2px solid var(--action);
      border-radius: var(--corner);
      background: var(--card);
      box-shadow: var(--shadow);
      color: var(--ink);
      font: inherit;
      text-align: start;
      cursor: pointer;
    }

    app-session-thumb,
    app-icon {
      box-sizing: border-box;
      width: 72px;
      flex: none;
      border: 1px solid var(--line);
      border-radius: var(--space-1);
    }

    /* An icon for a new plan without diagrams, whose picture would be an empty page. */
    app-icon {
      height: auto;
      padding: var(--space-2);
      aspect-ratio: 300 / 205;
      background: var(--brand-soft);
      color: var(--brand-text);
    }

    .words {
      min-width: 0;
    }

    b {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }

    small {
      display: -webkit-box;
      overflow: hidden;
      color: var(--ink-quiet);
      font-size: var(--text-xs);
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
    }
  `,
})
export class MinimisedSessionComponent {
  protected readonly planner = inject(PlannerUtilService);
  /**
   * Undefined until the subject first emits, and the template then draws no button. The `:has()`
   * rule in the styles looks for that button, so an empty host reserves no room at the end of
   * lists.
   */
  protected readonly plan = toSignal(this.planner.minimisedSubject);
  /**
   * An empty bean stands in for an absent plan, so that `treeOf` gets a plan in either case. The
   * template reads this only for plans without an id above 0, because `||` stops at the first true
   * side.
   */
  protected readonly hasDiagrams = computed(() =>
    [...treeOf(this.plan() ?? new SessionEntityBean()).values()].some(
      ({ level }) => level === DIAGRAM,
    ),
  );
  private readonly saved = inject(SavedPlanService);
  /** The plan's record from the server, once it has a picture. */
  protected readonly pictured = linkedSignal<unknown, FolderPlan | undefined>({
    source: this.plan,
    // Drops the record when `plan` changes, so that one plan's picture can't stay on the next
    // plan's card. The thumbnail then falls back to the plan itself.
    computation: () => undefined,
  });
  private readonly question = toSignal(inject(AskQuestionService).questionDraft);
  /**
   * Kept as a field because both the draft and `isInView()` are read from it.
   */
  private readonly answers = inject(AddAnswerService);
  private readonly answer = toSignal(this.answers.answerDraft);
  private readonly fab = inject(FabService);
  /** On a phone, the card would cover the open panel, or the buttons below an answer. */
  protected readonly isInTheWay = computed(() => this.fab.isPanelOver() || this.answers.isInView());
  /**
   * Either draft is enough, and a stream that has not emitted counts as no draft. The class has no
   * effect on tall phone windows: at 600 by 800 px the card stays at 1em, but at 600 by 400 px it
   * moves to 13em.
   */
  protected readonly hasDraft = computed(() => !!this.question()?.draft || !!this.answer()?.draft);

  protected async showPicture({ sessionEntityId }: SessionEntityBean): Promise<void> {
    // Undefined if no record was found; the card then goes on showing the minimised plan.
    const plan = await this.saved.refreshLists(sessionEntityId);
    // The user may have reopened this plan or minimised another during the wait. If the record of
    // plan 12 arrives when plan 15 is on the card, it is ignored.
    if (this.plan()?.sessionEntityId === sessionEntityId) this.pictured.set(plan);
  }
}
