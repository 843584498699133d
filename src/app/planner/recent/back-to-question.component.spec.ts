import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { BehaviorSubject, EMPTY } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { AddAnswerService } from '../../answers/add-answer.service';
import { AskModalService } from '../../answers/ask-question/ask-modal.service';
import { AskQuestionService } from '../../answers/ask-question.service';
import { FabService } from '../../ui/fab.service';
import { BackToQuestionComponent } from './back-to-question.component';

const article = '/Support/General/how-do-i-print-a-plan-52301.jsp';

it.each([
  { what: 'on other pages', url: '/app/folders', isShown: true },
  { what: 'but not on the article itself', url: `/app/helpCenter${article}`, isShown: false },
])('leads back to an unfinished answer in the help centre, $what', ({ url, isShown }) => {
  const navigateRoot = vi.fn();
  const answer = { draft: true, url: `/answers${article}` };
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: { url, events: EMPTY } },
      { provide: NavController, useValue: { navigateRoot } },
      { provide: AskModalService, useValue: {} },
      { provide: AskQuestionService, useValue: { questionDraft: new BehaviorSubject({}) } },
      {
        provide: AddAnswerService,
        useValue: {
          answerDraft: new BehaviorSubject(answer),
          isInView: { asReadonly: () => () => false },
        },
      },
      {
        provide: FabService,
        useValue: {
          getMenuOpen: () => EMPTY,
          getFABStatusUpdates: () => EMPTY,
          isPlaceTaken: () => false,
          isPanelOver: () => false,
        },
      },
    ],
  });
  const fixture = TestBed.createComponent(BackToQuestionComponent);
  fixture.detectChanges();
  const button = fixture.nativeElement.querySelector('button') as HTMLButtonElement | null;
  button?.click();
  expect(navigateRoot.mock.calls).toEqual(isShown ? [[`/app/helpCenter${article}`]] : []);
  // The draft is still open, so the user may need the button again.
  fixture.detectChanges();
  expect(!!fixture.nativeElement.querySelector('button')).toBe(isShown);
});
