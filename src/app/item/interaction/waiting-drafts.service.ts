/*
 * Turns three draft streams of other services into boolean signals that are true while the draft
 * in question is set.
 */
import { inject, Service, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, type Observable } from 'rxjs';
import { AddAnswerService } from '../../answers/add-answer.service';
import { AskQuestionService } from '../../answers/ask-question.service';
import { PlannerUtilService } from '../../planner/planner-util.service';

/** Knows whether a question, an answer or a plan waits for a drill to be picked. */
@Service()
export class WaitingDraftsService {
  readonly question = isOpen(inject(AskQuestionService).questionDraft, ({ draft }) => draft);
  readonly answer = isOpen(inject(AddAnswerService).answerDraft, ({ draft }) => draft);
  readonly plan = isOpen(inject(PlannerUtilService).insertTargetSubject, (target) => target);
}

function isOpen<T>(stream: Observable<T>, test: (value: T) => unknown): Signal<boolean> {
  // With `requireSync`, `toSignal` throws if the stream has no value at the moment of subscribing,
  // so each source must emit at once. It also needs an injection context, which the field
  // initializers above provide.
  return toSignal(stream.pipe(map((value) => !!test(value))), { requireSync: true });
}
