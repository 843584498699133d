import { signal } from '@angular/core';
import type { AlertButton } from '@ionic/angular';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, NEVER, Subject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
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
const ask = vi.fn();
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
  const endDraft = () => draft.next({});
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      {
        provide: AskQuestionService,
        useValue: {
          ...{ questionDraft: draft, askQuestion, updateQuestionDraft, endDraft },
          begin: updateQuestionDraft,
          putAside: vi.fn(),
        },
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
      { provide: AlertService, useValue: { ask, confirm } },
      {
        provide: SportDefinitionsService,
        useValue: { didLoad: NEVER, getSportDefById: sportById },
      },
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

it('restores the typed text when the form opens again, until it is posted, without opening a draft', async () => {
  const first = await opened();
  first.title.value = begun.title;
  first.title.dispatchEvent(new Event('input'));
  await first.fixture.whenStable();
  expect(draft.value).toMatchObject({ title: begun.title, draft: false });
  first.fixture.destroy();
  const { fixture, title } = await opened();
  expect(title.value).toBe(begun.title);
  // Another tab posts the question.
  draft.next({});
  await fixture.whenStable();
  expect(title.value).toBe('');
});

it.each([
  [{ answerTitle: 'How%20do%20we%20press%3F' }, 'How do we press?'],
  [{ answerTitle: '100% sure' }, '100% sure'],
])('starts with the texts of a link: %o', async (inputs, title) => {
  expect((await opened(inputs)).title.value).toBe(title);
});

it('says where pictures belong if one is pasted into the question, but lets texts pass', async () => {
  const { question } = await opened();
  for (const text of ['', 'Ten metres']) {
    const clipboardData = { files: [new File([], 'screen.png')], getData: () => text };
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
const netball = { sportCodeId: 1002, sportName: 'Netball', hasAnswers: true };
const sportById = (id: number) => (id === netball.sportCodeId ? netball : undefined);
const attachment = { customPracticeId: 4, sportCodeId: netball.sportCodeId };

it.each([
  { what: 'its own forum, wherever it is opened', left: { sport: support, draft: true }, inputs: { currentSport: netball }, forum: 'Support' }, // prettier-ignore
  { what: 'the forum that the form was opened in', left: {}, inputs: { currentSport: support, attachment, hasAttachment: true }, forum: 'Support' }, // prettier-ignore
  { what: 'the sport of the attached item', left: {}, inputs: { attachment, hasAttachment: true }, forum: 'Netball' }, // prettier-ignore
  { what: 'the current sport otherwise', left: {}, inputs: {}, forum: 'Hockey' },
])('posts a question to $what', async ({ left, inputs, forum }) => {
  draft.next({ ...begun, ...left });
  askQuestion.mockResolvedValue({ threadId: 7 });
  const { fixture } = await opened(inputs);
  await fixture.componentInstance.post();
  expect(askQuestion.mock.lastCall?.[2]).toMatchObject({ sportName: forum });
  expect(addQuestion).toHaveBeenCalledOnce();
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

it('says that a file is not attached if its upload has failed or ended with the page', async () => {
  const file = upload(9);
  open.mockResolvedValue(expectUpload(file));
  const { fixture, page } = await opened();
  press(page, 'Add Attachment');
  await expect.poll(() => page.textContent).toContain('Uploading');
  file.uploadStatus.set('error');
  await fixture.whenStable();
  expect(page.textContent).not.toContain('Uploading');
  expect(page.textContent).toContain('Your file is not attached');
  fixture.destroy();
  draft.next({ ...begun, uploading: 'picked before the reload' });
  expect((await opened()).page.textContent).toContain('Your file is not attached');
});

it.each([
  { answer: 'No', kept: {} },
  { answer: 'Yes', kept: { ...begun, draft: true } },
])('keeps the question as a draft only after "Yes": $answer', async ({ answer, kept }) => {
  draft.next({ ...begun, draft: false });
  ask.mockResolvedValue({ onDidDismiss: vi.fn() });
  const { fixture } = await opened();
  await fixture.componentInstance.close();
  const buttons: AlertButton[] = ask.mock.lastCall![2];
  // The toolkit calls the handler of a button with this role for a press beside the question, too.
  expect(buttons).not.toContainEqual(expect.objectContaining({ role: 'cancel' }));
  buttons.find(({ text }) => text === answer)?.handler?.({});
  expect(draft.value).toMatchObject(kept);
  expect('title' in draft.value).toBe(answer === 'Yes');
  expect(dismiss).toHaveBeenCalledOnce();
});

it('closes the question about the draft once the server has accepted the post', async () => {
  const closeAlert = vi.fn();
  ask.mockResolvedValue({ dismiss: closeAlert, onDidDismiss: vi.fn() });
  askQuestion.mockResolvedValue({ threadId: 7 });
  draft.next(begun);
  const { fixture } = await opened();
  await fixture.componentInstance.close();
  await fixture.componentInstance.post();
  expect(closeAlert).toHaveBeenCalledOnce();
});
