import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { AddAnswerService } from '../../answers/add-answer.service';
import { threadAddress } from '../../answers/answer-thread';
import { AskModalService } from '../../answers/ask-question/ask-modal.service';
import { AskQuestionService } from '../../answers/ask-question.service';
import { shareRunningCall } from '../../core/share-running-call';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectNavigations } from '../../ui/route-params';
import { ScrollBelowDirective } from './scroll-below.directive';

/**
 * Buttons that lead back to an unfinished question or answer, after the user has looked for
 * something to attach.
 */
@Component({
  selector: 'app-back-to-question',
  imports: [IconComponent],
  hostDirectives: [ScrollBelowDirective],
  host: { '[class.away]': 'fab.isPanelOver()' },
  template: `
    @if (hasQuestion() && isShown() && !fab.isPlaceTaken()) {
      <button type="button" (click)="goToQuestion()">
        <app-icon name="fas-chevron-left" /> QUESTION
      </button>
    }
    @if (hasAnswer() && !isAtThread() && !isWriting()) {
      <button type="button" (click)="goToAnswer()">
        <app-icon name="fas-chevron-left" /> ANSWER
      </button>
    }
  `,
  styles: `
    :host {
      position: fixed;
      z-index: 20;
      /* Above the page's bottom bar and its button. */
      bottom: calc(72px + env(safe-area-inset-bottom));
      left: 5em;
      display: grid;
      gap: var(--space-2);
    }

    /* On a phone, the buttons would cover the open panel. */
    @media (width < 768px) {
      :host(.away) {
        display: none;
      }
    }

    :host-context(.keyboardOpen) {
      display: none;
    }

    button {
      display: flex;
      min-height: var(--target);
      align-items: center;
      gap: var(--space-1);
      padding: 0 var(--space-4) 0 var(--space-3);
      border: 0;
      border-radius: var(--pill);
      background: var(--action);
      box-shadow: var(--shadow);
      color: var(--ink);
      font: inherit;
      font-size: var(--text-s);
      font-weight: 700;
      cursor: pointer;
    }
  `,
})
export class BackToQuestionComponent {
  private readonly asking = inject(AskModalService);
  private readonly nav = inject(NavController);

  protected readonly fab = inject(FabService);
  /** Hidden while the floating menu is open, which would cover these buttons. */
  protected readonly isShown = signal(false);
  private readonly answers = inject(AddAnswerService);
  protected readonly isWriting = this.answers.isInView.asReadonly();
  private readonly question = toSignal(inject(AskQuestionService).questionDraft, {
    equal: () => false,
  });
  private readonly answer = toSignal(this.answers.answerDraft, { equal: () => false });
  protected readonly hasQuestion = computed(() => !!this.question()?.draft);
  protected readonly hasAnswer = computed(() => !!this.answer()?.draft);
  private readonly url = toSignal(injectNavigations(), { initialValue: inject(Router).url });
  protected readonly isAtThread = computed(() => {
    const thread = threadAddress({ pageName: this.answer()?.url });
    return !!thread && this.url().includes(thread);
  });

  constructor() {
    const { fab } = this;
    fab
      .getMenuOpen()
      .pipe(takeUntilDestroyed())
      .subscribe((isOpen) => this.isShown.set(!isOpen));
    fab
      .getFABStatusUpdates()
      .pipe(takeUntilDestroyed())
      .subscribe((status) => {
        if (status !== 'visible' && status !== 'hidden') return;
        this.isShown.set(status === 'visible');
      });
  }

  protected readonly goToQuestion = shareRunningCall(() => this.asking.open());

  protected goToAnswer(): void {
    void this.nav.navigateRoot(threadAddress({ pageName: this.answer()?.url }));
  }
}
