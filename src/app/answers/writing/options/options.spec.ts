import { TestBed } from '@angular/core/testing';
import type { AlertButton } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it, vi } from 'vitest';
import { AlertService } from '../../../core/alert.service';
import { ToastService } from '../../../core/toast.service';
import type { AnswerThread } from '../../answer-thread';
import { AnswersOptionsComponent } from './answers-options.component';
import { questionPrompt } from './question-prompt';

const said = { forumMessageId: 1, message: '', datePosted: '' };
const comment = { commentId: 2, comment: '', commentDate: '' };
const thread: AnswerThread = {
  threadId: 5,
  title: 'Press?',
  sportName: 'Hockey',
  answersCount: 1,
  question: { ...said, message: '<p>How do we press? Asked using Kestrova Mobile App</p>' },
};
const reported = { flaggedInappropriate: '1789000000000', flaggedAdvertisement: '' };
const copies = 'ChatGPTPrompt, Copy UserAccountId, Copy Email';

async function openMenu(inputs: object): Promise<HTMLElement[]> {
  const menu = TestBed.createComponent(AnswersOptionsComponent);
  const all = { thread, targetUser: { userAccountId: 8 }, ...inputs };
  for (const [name, value] of Object.entries(all)) menu.componentRef.setInput(name, value);
  await menu.whenStable();
  return [...menu.nativeElement.querySelectorAll('button')];
}

it.each<[of: string, inputs: object, offered: string]>([
  ['the question, for a coach', {}, 'Share, Report'],
  ['an answer, for a coach', { message: said }, 'Report'],
  ['a comment, for a coach', { comment }, 'Report'],
  [
    'the question, for staff',
    { adminAccess: true, sport: { sportName: 'Hockey', hasAIBot: true } },
    `Share, Report, Ask Hockey Bot, ${copies}, Republish Public, Republish, Republish Lists, Delete Question, Edit, Change Sport / Category`,
  ],
  [
    'a reported answer, for staff',
    { adminAccess: true, message: { ...said, ...reported } },
    `Report, ${copies}, Delete Answer, Clear Flags, Edit`,
  ],
  [
    'a reported comment, for staff',
    { adminAccess: true, comment: { ...comment, ...reported } },
    `Report, ${copies}, Delete Comment, Clear Flags`,
  ],
])('the menu of %s has the right entries', async (_, inputs, offered) => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const buttons = await openMenu(inputs);
  const texts = buttons.map((one) => one.textContent?.replace('spam, abuse', '').trim());
  expect(texts.join(', ')).toBe(offered);
});

it('copies the prompt only if a button is pressed, at once, and can do so again', async () => {
  const writeText = vi.fn(async () => undefined);
  Object.defineProperty(navigator, 'clipboard', { value: { writeText }, configurable: true });
  const open = vi.fn<AlertService['open']>(async () => ({}));
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AlertService, useValue: { open } },
      { provide: ToastService, useValue: { presentToast: vi.fn() } },
    ],
  });
  const buttons = await openMenu({ adminAccess: true });
  const button = buttons.find((one) => one.textContent?.includes('ChatGPTPrompt'))!;
  for (const [index, withInstructions] of [true, false].entries()) {
    await vi.waitFor(() => {
      button.click();
      expect(open).toHaveBeenCalledTimes(index + 1);
    });
    // Ionic calls the handler of a button with this role for a press beside the question, too.
    const buttons = open.mock.lastCall![0].buttons as AlertButton[];
    expect(buttons).not.toContainEqual(expect.objectContaining({ role: 'cancel' }));
    buttons[index].handler!(undefined);
    expect(writeText).toHaveBeenLastCalledWith(questionPrompt(thread, withInstructions));
  }
  Reflect.deleteProperty(navigator, 'clipboard');
});

it.each([
  [
    true,
    'You are an expert Field Hockey coach please answer this question \n' +
      '        "How do we press? ".\n        Please keep the answer to 500 characters or less.',
  ],
  [false, 'Press?? How do we press? \n        '],
])('creates a prompt without markup; with instructions: %s', (withInstructions, prompt) => {
  expect(questionPrompt(thread, withInstructions)).toBe(prompt);
});
