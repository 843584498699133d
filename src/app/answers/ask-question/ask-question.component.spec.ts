import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UserActionService } from '../../account/user-action.service';
import { AlertService } from '../../core/alert.service';
import { ToastService } from '../../core/toast.service';
import { FabService } from '../../ui/fab.service';
import { SectionServices } from '../../frame/sections';
import { AskQuestionService } from '../ask-question.service';
import { AskQuestionComponent } from './ask-question.component';

it('posts a question once, also when its button is pressed while the modal closes', async () => {
  const draft = { title: 'How wide?', question: 'Ten metres?', draft: true };
  const askQuestion = vi.fn().mockResolvedValueOnce(false).mockResolvedValue({ threadId: 7 });
  const dismiss = vi.fn(async () => true);
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AskQuestionService, useValue: { questionDraft: of(draft), askQuestion } },
      { provide: UserActionService, useValue: { recordUserAction: vi.fn() } },
      { provide: AlertService, useValue: {} },
      { provide: ToastService, useValue: { presentToastWithOptions: vi.fn() } },
      { provide: ModalController, useValue: { dismiss } },
      { provide: FabService, useValue: { setVisilibility: vi.fn() } },
      { provide: SectionServices, useValue: { get: async () => undefined } },
    ],
  });
  const fixture = TestBed.createComponent(AskQuestionComponent);
  await fixture.whenStable();
  const modal = fixture.componentInstance;
  await modal.post();
  expect(dismiss).not.toHaveBeenCalled();
  await modal.post();
  await modal.post();
  expect(askQuestion).toHaveBeenCalledTimes(2);
  expect(dismiss).toHaveBeenCalledExactlyOnceWith(
    { newQuestion: { threadId: 7 } },
    undefined,
    'askModal',
  );
});
