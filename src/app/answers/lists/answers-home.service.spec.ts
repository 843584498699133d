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

it('finds a question in a loaded list while the other lists are still loading', async () => {
  const lists = new Map<string, Subject<Partial<AnswerThread>[]>>();
  const getKv = (_: string, { jsonFile }: { jsonFile: string }) =>
    lists.set(jsonFile, new Subject()).get(jsonFile);
  TestBed.configureTestingModule({ providers: [{ provide: ApiService, useValue: { getKv } }] });
  const questions = TestBed.inject(AnswersHomeService);
  void questions.getQuestionLists({ sportCodeId: 1, sportNameHypenated: 'Hockey' });
  const [newest] = lists.values();
  newest.next([{ title: 'Wide gates?', pageName: '/drills/answers/Hockey/General/gates.jsp' }]);
  newest.complete();
  await vi.waitFor(() => expect(Object.keys(questions.forum('Hockey').lists)).toHaveLength(1));
  const found = await questions.getAnswerInList('Hockey/General/gates.jsp', 'Hockey');
  expect(found?.list).toHaveLength(1);
});
