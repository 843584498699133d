import { Component, computed, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AddAnswerService } from '../../answers/add-answer.service';
import { AskQuestionService } from '../../answers/ask-question.service';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { SanitiseTextPipe } from '../../ui/pipes/sanitise-text.pipe';
import type { FolderPlan } from '../../folders/session-folder';
import { PlannerUtilService } from '../planner-util.service';
import { SavedPlanService } from '../saved-plan.service';
import type { SessionEntityBean } from '../../plan/session-plan';

/** The plan that waits at the edge of every page while its coach looks for something. */
@Component({
  selector: 'app-minimised-session',
  imports: [SanitiseTextPipe, SessionThumbComponent],
  host: { '[class.beside-drafts]': 'hasDraft()' },
  template: `
    @if (plan(); as plan) {
      <button type="button" (click)="planner.restore()">
        <app-session-thumb
          [session]="pictured() ?? plan"
          size="b"
          [createIfEmpty]="true"
          (newThumbnail)="showPicture(plan)"
        />
        <span class="words">
          <span class="visually-hidden">Back to your plan: </span>
          <b>{{ plan.title || 'Untitled' }}</b>
          @if (plan.purpose | sanitiseText; as purpose) {
            <small>{{ purpose }}</small>
          } @else {
            <small>Tap to go on with your plan</small>
          }
        </span>
      </button>
    }
  `,
  styles: `
    :host {
      position: fixed;
      z-index: 20;
      bottom: calc(1em + env(safe-area-inset-bottom));
      left: 1em;
    }

    /* Clear of the buttons that lead back to a question or an answer. */
    :host(.beside-drafts) {
      left: 13em;
    }

    /* Above the phone's round menu, which makes way for the bar below a drill. */
    @media (width < 768px) {
      :host,
      :host(.beside-drafts) {
        bottom: calc(8em + env(safe-area-inset-bottom));
        left: 1em;
      }
    }

    button {
      display: flex;
      width: 230px;
      height: 76px;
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

    app-session-thumb {
      height: 100%;
      flex: none;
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
      -webkit-line-clamp: 2;
    }
  `,
})
export class MinimisedSessionComponent {
  protected readonly planner = inject(PlannerUtilService);
  protected readonly plan = toSignal(this.planner.minimisedSubject);
  private readonly saved = inject(SavedPlanService);
  /** The plan as the server knows it, once it has a picture. */
  protected readonly pictured = linkedSignal<unknown, FolderPlan | undefined>({
    source: this.plan,
    computation: () => undefined,
  });
  private readonly question = toSignal(inject(AskQuestionService).questionDraft);
  private readonly answer = toSignal(inject(AddAnswerService).answerDraft);
  protected readonly hasDraft = computed(() => !!this.question()?.draft || !!this.answer()?.draft);

  protected async showPicture({ sessionEntityId }: SessionEntityBean): Promise<void> {
    const plan = await this.saved.refreshLists(sessionEntityId);
    if (this.plan()?.sessionEntityId === sessionEntityId) this.pictured.set(plan);
  }
}
