import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, Subject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { ToastService } from '../../core/toast.service';
import { ArrivedFilesService } from '../../sketches/arrived-files.service';
import type { UploadFile } from '../../sketches/uploads/upload-file';
import { AskQuestionService } from '../ask-question.service';
import type { Attachment, QuestionDraft } from '../drafts';
import { AnswersHomeService } from '../lists/answers-home.service';
import { AttachmentMenuService } from '../writing/attachment-menu.service';
import { PickedFileService } from '../writing/picked-file.service';
import { PostedService } from '../writing/posted.service';
import { AskQuestionComponent } from './ask-question.component';
import { OverlayService } from '../../ui/modal/overlay.service';

const begun = { title: 'How wide?', question: 'Ten metres?' };
const drill = { practiceVariantId: 5 };
const hockey = { sportName: 'Hockey', sportNameHypenated: 'Hockey' };
let draft: BehaviorSubject<QuestionDraft>;
let files: Subject<{ sketch: Attachment }>;
const askQuestion = vi.fn();
const addQuestion = vi.fn();
const confirm = vi.fn();
const open = vi.fn();
const dismiss = vi.fn();
const presentToast = vi.fn();

beforeEach(() => {
  vi.resetAllMocks();
  confirm.mockResolvedValue(true);
  draft = new BehaviorSubject<QuestionDraft>({});
  files = new Subject();
  const updateQuestionDraft = (next: QuestionDraft) => draft.next(next);
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      {
        provide: AskQuestionService,
        useValue: { questionDraft: draft, askQuestion, updateQuestionDraft },
      },
      {
        provide: UserAccountService,
        useValue: { sportService: { currentSport: new BehaviorSubject(hockey) } },
      },
      { provide: OverlayService, useValue: {} },
      { provide: AnswersHomeService, useValue: { addQuestion } },
      { provide: AttachmentMenuService, useValue: { open } },
      { provide: ArrivedFilesService, useValue: { files } },
      { provide: PostedService, useValue: { tell: vi.fn() } },
      { provide: AlertService, useValue: { confirm } },
      { provide: ToastService, useValue: { presentToast, presentToastWithOptions: vi.fn() } },
    ],
  });
});

const press = (page: HTMLElement, name: string) =>
  [...page.querySelectorAll('button')].find((one) => one.textContent?.includes(name))?.click();

async function opened(inputs: object = {}) {
  const fixture = TestBed.createComponent(AskQuestionComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const modal = Object.assign(document.createElement('ion-modal'), { dismiss });
  modal.append(fixture.nativeElement);
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  const [title, question] = page.querySelectorAll('textarea');
  return { fixture, page, title, question };
}

it('posts a question once, even if the button is pressed again while the modal closes', async () => {
  draft.next({ ...begun, draft: true });
  askQuestion.mockResolvedValueOnce(false).mockResolvedValue({ threadId: 7 });
  const { fixture } = await opened();
  await fixture.componentInstance.post();
  expect(dismiss).not.toHaveBeenCalled();
  await fixture.componentInstance.post();
  await fixture.componentInstance.post();
  expect(askQuestion).toHaveBeenCalledTimes(2);
  expect(dismiss).toHaveBeenCalledExactlyOnceWith({ newQuestion: { threadId: 7 } });
});

it('restores the typed text when the form opens again, without opening a draft', async () => {
  const first = await opened();
  first.title.value = begun.title;
  first.title.dispatchEvent(new Event('input'));
  await first.fixture.whenStable();
  expect(draft.value).toMatchObject({ title: begun.title, draft: false });
  first.fixture.destroy();
  expect((await opened()).title.value).toBe(begun.title);
});

it.each([
  [{ answerTitle: 'How%20do%20we%20press%3F' }, 'How do we press?'],
  [{ answerTitle: '100% sure' }, '100% sure'],
])('starts with the texts of a link: %o', async (inputs, title) => {
  expect((await opened(inputs)).title.value).toBe(title);
});

it('says where pictures belong if one is pasted into the question, but lets texts pass', async () => {
  const { question } = await opened();
  for (const types of [['Files'], ['text/plain', 'Files']]) {
    const clipboardData = { files: [new File([], 'screen.png')], types };
    question.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }));
  }
  expect(presentToast).toHaveBeenCalledExactlyOnceWith('Add pictures with the attachment button');
});

const upload = (id: number) => ({
  uuid: `file ${id}`,
  uploadStatus: signal('inProgress'),
  sketch: { customPracticeId: id },
});
const expectUpload = (one: object) => TestBed.inject(PickedFileService).expect(one as UploadFile);

it('attaches the file that was picked for the question, and no other upload', async () => {
  const { fixture, page } = await opened();
  const posted = async () => {
    await fixture.componentInstance.post();
    return askQuestion.mock.lastCall?.[1];
  };
  draft.next({ ...begun, draft: true });
  files.next({ sketch: { customPracticeId: 8 } });
  expect(await posted()).toBeUndefined();
  open.mockResolvedValue(expectUpload(upload(9)));
  press(page, 'Add Attachment');
  await expect.poll(() => page.textContent).toContain('Uploading');
  files.next({ sketch: { customPracticeId: 8 } });
  // The upload finishes while the user confirms to post without the file.
  confirm.mockImplementationOnce(async () => {
    files.next({ sketch: { customPracticeId: 9 } });
    await fixture.whenStable();
    return true;
  });
  expect(await posted()).toBeUndefined();
  expect(await posted()).toEqual({ customPracticeId: 9 });
});

it('attaches a picked file that finished uploading while the form was closed', async () => {
  const uploading = expectUpload(upload(9));
  draft.next({ ...begun, uploading });
  files.next({ sketch: { customPracticeId: 9 } });
  const { fixture } = await opened();
  await fixture.componentInstance.post();
  expect(askQuestion.mock.lastCall?.[1]).toEqual({ customPracticeId: 9 });
});

it.each([
  { what: 'closed by a tap on the backdrop', isOpen: false, attached: { practiceVariantId: 6 } },
  { what: 'kept as an open draft', isOpen: true, attached: drill },
])('attaches $attached if the last question was $what', async ({ isOpen, attached }) => {
  draft.next({ ...begun, hasAttachment: true, attachment: drill, draft: isOpen });
  const attachment = { practiceVariantId: 6 };
  const { fixture } = await opened({ attachment, hasAttachment: true, fromDrill: true });
  await fixture.componentInstance.post();
  expect(askQuestion.mock.lastCall?.[1]).toEqual(attached);
});

const support = { sportCodeId: 4278, sportName: 'Support' };
const netball = { sportCodeId: 1002, sportName: 'Netball', sportNameHypenated: 'Netball' };

it.each([
  { what: 'its own forum', left: { sport: support, draft: true }, forum: 'Support' },
  { what: 'the forum that the form was opened in', left: { sport: support, draft: true }, currentSport: netball, forum: 'Netball' }, // prettier-ignore
  { what: 'the current sport if the form was only left', left: { draft: false }, forum: 'Hockey' },
])('posts a draft to $what', async ({ left, currentSport, forum }) => {
  draft.next({ ...begun, ...left });
  askQuestion.mockResolvedValue({ threadId: 7 });
  const { fixture } = await opened({ currentSport });
  await fixture.componentInstance.post();
  expect(askQuestion.mock.lastCall?.[2]).toMatchObject({ sportName: forum });
  expect(addQuestion).toHaveBeenCalledExactlyOnceWith({ threadId: 7 }, forum);
});

it('keeps a draft open if the first words follow after its attachment', async () => {
  draft.next({ title: '', question: '', draft: true, sport: support });
  const { fixture, title } = await opened({
    attachment: drill,
    hasAttachment: true,
    fromAnswers: false,
  });
  title.value = 'H';
  title.dispatchEvent(new Event('input'));
  await fixture.whenStable();
  expect(draft.value).toMatchObject({
    ...{ title: 'H', draft: true, sport: support },
    attachment: drill,
  });
});

it('stops waiting for an upload that failed', async () => {
  const file = upload(9);
  open.mockResolvedValue(expectUpload(file));
  const { fixture, page } = await opened();
  press(page, 'Add Attachment');
  await expect.poll(() => page.textContent).toContain('Uploading');
  file.uploadStatus.set('error');
  await fixture.whenStable();
  expect(page.textContent).not.toContain('Uploading');
});
