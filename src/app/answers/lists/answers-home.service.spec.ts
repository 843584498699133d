import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { ApiService } from '../../core/api.service';
import type { AnswerThread } from '../answer-thread';
import { AnswersHomeService } from './answers-home.service';

it('loads the lists again if something was posted while they were loading', async () => {
  const requests: Subject<Partial<AnswerThread>[]>[] = [];
  const getKv = () => requests[requests.push(new Subject()) - 1];
  TestBed.configureTestingModule({ providers: [{ provide: ApiService, useValue: { getKv } }] });
  const questions = TestBed.inject(AnswersHomeService);
  void questions.getQuestionLists({ sportCodeId: 1, sportNameHypenated: 'Hockey' });
  for (const title of ['before', 'after']) {
    await vi.waitFor(() => expect(requests).toHaveLength(4));
    if (title === 'before') questions.refresh();
    for (const request of requests.splice(0)) {
      request.next([{ title }]);
      request.complete();
    }
  }
  await vi.waitFor(() =>
    expect(questions.forum('Hockey').lists.unanswered).toEqual([{ title: 'after' }]),
  );
});
