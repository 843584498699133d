/*
 * Drives the question form through its rendered page and its public post() and close(), and checks
 * what reaches the draft store, the server call and the surrounding modal. AskQuestionService,
 * TextDraftsService and PickedFileService are the real ones from the injector, while sending and
 * the other collaborators are mocked. Most scenarios first store a draft with leave(), then render
 * the form with opened(), act on it and read the result from left(), drafts() or a mock. The mocks
 * and the files subject are shared by the whole module, so beforeEach has to set them up anew.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { AlertButton } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, NEVER, Subject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { TextDraftsService } from '../../account/text-drafts.service';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { ToastService } from '../../core/toast.service';
import { ArrivedFilesService } from '../../sketches/arrived-files.service';
import type { UploadFile } from '../../sketches/uploads/upload-file';
import { OverlayService } from '../../ui/modal/overlay.service';
import { AskQuestionService } from '../ask-question.service';
import type { Attachment, QuestionDraft } from '../drafts';
import { AnswersHomeService } from '../lists/answers-home.service';
import { AttachmentMenuService } from '../writing/attachment-menu.service';
import { PickedFileService } from '../writing/picked-file.service';
import { PostedService } from '../writing/posted.service';
import { AskQuestionComponent } from './ask-question.component';

/**
 * Both texts pass the length checks of the form. A shorter one would make post() return before it
 * asks the server.
 */
const begun = { title: 'How wide?', question: 'Ten metres?' };
const drill = { practiceVariantId: 5 };
const hockey = { sportName: 'Hockey', sportNameHypenated: 'Hockey' };
let questions: AskQuestionService;
let files: Subject<{ sketch: Attachment }>;
const askQuestion = vi.fn();
const addQuestion = vi.fn();
const openAlert = vi.fn();
const confirm = vi.fn();
const open = vi.fn();
const dismiss = vi.fn();
const presentToast = vi.fn();

beforeEach(() => {
  // This drops the answers that a test has set as well as the recorded calls, so the default for
  // confirm has to follow it.
  vi.resetAllMocks();
  confirm.mockResolvedValue(true);
  localStorage.clear();
  // The provider below takes the subject by value, so it must exist before the module is
  // configured.
  files = new Subject();
  const loggedInUser = new BehaviorSubject({ user: { userAccountId: 7 } });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ApiService, useValue: {} },
      {
        provide: UserAccountService,
        useValue: {
          ...{ loggedInUser, currentUser: () => loggedInUser.value },
          sportService: { currentSport: new BehaviorSubject(hockey) },
        },
      },
      { provide: OverlayService, useValue: {} },
      { provide: AnswersHomeService, useValue: { addQuestion } },
      { provide: AttachmentMenuService, useValue: { open } },
      { provide: ArrivedFilesService, useValue: { files } },
      { provide: PostedService, useValue: { show: vi.fn() } },
      { provide: AlertService, useValue: { open: openAlert, confirm } },
      {
        provide: SportDefinitionsService,
        useValue: { didLoad: NEVER, getSportDefById: sportById },
      },
      { provide: ToastService, useValue: { presentToast, presentToastWithOptions: vi.fn() } },
    ],
  });
  questions = TestBed.inject(AskQuestionService);
  // Only the sending is replaced. Reading, finding and saving drafts still run through the real
  // service, which is why the tests can look at the stored result.
  questions.askQuestion = askQuestion;
});

/** Stores a question as an earlier form has left it. */
const leave = (draft: QuestionDraft) => questions.updateQuestionDraft(draft);
/**
 * Each entry is a pair of the storage key and the draft as JSON text.
 */
const drafts = () => TestBed.inject(TextDraftsService).all('question draft');
/**
 * Without a stored draft this gives an empty object, so a test can check that a member is missing.
 */
const left = (): QuestionDraft => JSON.parse(drafts().at(-1)?.[1] ?? '{}');

/**
 * A button that isn't there is skipped without an error; the expectation after the press then
 * fails instead.
 */
const press = (page: HTMLElement, name: string) =>
  [...page.querySelectorAll('button')].find((one) => one.textContent?.includes(name))?.click();

/**
 * The inputs are set before the first change detection, because ngOnInit reads them once to choose
 * and restore the draft. The host is moved into an ion-modal element, whose dismiss is the mock
 * that the form reaches when it closes itself.
 */
async function opened(inputs: object = {}) {
  const fixture = TestBed.createComponent(AskQuestionComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const modal = Object.assign(document.createElement('ion-modal'), { dismiss });
  modal.append(fixture.nativeElement);
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  // The fields are told apart by their order on the page: title first, then question.
  const [title, question] = page.querySelectorAll('textarea');
  return { fixture, page, title, question };
}

it('posts a question once, even if the button is pressed again while the modal closes', async () => {
  leave({ ...begun, draft: true });
  // The first post is refused, which sets loading back to false. The second is accepted and leaves
  // loading true, so the third returns at once: three presses, two calls, one dismiss.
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
  // The effect that saves the text runs with the next change detection, so the store can't be read
  // right after the event.
  await first.fixture.whenStable();
  expect(left()).toMatchObject({ title: begun.title, draft: false });
  first.fixture.destroy();
  const { fixture, title } = await opened();
  expect(title.value).toBe(begun.title);
  // Another tab posts the question.
  TestBed.inject(TextDraftsService).forget(drafts()[0][0]);
  // The draft was stored when the form last looked and now it's gone, so followOtherTabs()
  // restores a draft without texts. A form whose text had not been stored yet would keep it.
  await fixture.whenStable();
  expect(title.value).toBe('');
});

// In "100% sure" the percent sign isn't followed by two hex digits, so decodeURIComponent throws
// and the text is used as it came.
it.each([
  [{ answerTitle: 'How%20do%20we%20press%3F' }, 'How do we press?'],
  [{ answerTitle: '100% sure' }, '100% sure'],
])('starts with the texts of a link: %o', async (inputs, title) => {
  expect((await opened(inputs)).title.value).toBe(title);
});

it('says where pictures belong if one is pasted into the question, but lets texts pass', async () => {
  const { question } = await opened();
  // Both pastes carry a picture. The one with an empty text brings up the hint, the one with "Ten
  // metres" does not, hence a single toast.
  for (const text of ['', 'Ten metres']) {
    const clipboardData = { files: [new File([], 'screen.png')], getData: () => text };
    question.dispatchEvent(Object.assign(new Event('paste'), { clipboardData }));
  }
  expect(presentToast).toHaveBeenCalledExactlyOnceWith('Add pictures with the attachment button');
});

/**
 * The status is a signal so that a test can let the upload fail while the form shows it. The id in
 * the sketch links it to an arrival in files: upload(9) belongs to customPracticeId 9, not to 8.
 */
const upload = (id: number) => ({
  uuid: `file ${id}`,
  uploadStatus: signal('inProgress'),
  sketch: { customPracticeId: id },
});
/**
 * Returns the id under which PickedFileService waits for the file. The tests use it as the answer
 * of the attachment menu or as the uploading member of a draft.
 */
const expectUpload = (one: object) => TestBed.inject(PickedFileService).expect(one as UploadFile);

it('attaches the file that was picked for the question, and no other upload', async () => {
  leave({ ...begun, draft: true });
  const { fixture, page } = await opened();
  // The mock gives no thread here, so the form takes each post as refused and can be posted again.
  // The second argument of the call is the attachment.
  const posted = async () => {
    await fixture.componentInstance.post();
    return askQuestion.mock.lastCall?.[1];
  };
  files.next({ sketch: { customPracticeId: 8 } });
  expect(await posted()).toBeUndefined();
  // The upload is registered before the button is pressed, so the service already waits for file 9
  // when the menu hands over its id.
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
  // post() reads the attachment before it asks, so this call goes out without the file although it
  // has arrived by then. The next one finds file 9 attached and has nothing left to ask.
  expect(await posted()).toBeUndefined();
  expect(await posted()).toEqual({ customPracticeId: 9 });
});

it('attaches a picked file that finished uploading while the form was closed', async () => {
  // A Subject doesn't replay, so the service must be waiting before the file arrives, and must
  // keep it until a form asks for it.
  const uploading = expectUpload(upload(9));
  leave({ ...begun, uploading });
  files.next({ sketch: { customPracticeId: 9 } });
  const { fixture } = await opened();
  await fixture.componentInstance.post();
  expect(askQuestion.mock.lastCall?.[1]).toEqual({ customPracticeId: 9 });
});

// The drill on the page has id 5. Text begun there is taken up again, while text from drill 6 or a
// saved draft is left alone and the form starts with an empty question.
it.each([
  {
    what: 'begun on the page of the same drill',
    former: { origin: 'practiceVariantId,5' },
    text: begun.question,
    attached: drill,
  },
  {
    what: 'begun on the page of another drill',
    former: { origin: 'practiceVariantId,6' },
    text: '',
  },
  { what: 'saved as a draft', former: { draft: true }, text: '' },
])('on the page of a drill, a question $what has the text "$text"', async ({ former, text }) => {
  leave({ ...begun, hasAttachment: true, attachment: drill, ...former });
  const inputs = { attachment: drill, hasAttachment: true, fromDrill: true, answerTitle: 'How w' };
  const { fixture, title, question } = await opened(inputs);
  // The title given on opening wins over the stored "How wide?", even where the question text is
  // restored.
  expect([title.value, question.value]).toEqual(['How w', text]);
  await fixture.componentInstance.post();
  // A question that is taken up again stays in its one draft. Otherwise the new text is stored
  // beside the former one, which makes two.
  expect(drafts()).toHaveLength(text ? 1 : 2);
});

const support = { sportCodeId: 4278, sportName: 'Support' };
const netball = { sportCodeId: 1002, sportName: 'Netball', hasAnswers: true };
/**
 * beforeEach reads this constant, which works because hooks run after the whole module has been
 * evaluated.
 */
const sportById = (id: number) => (id === netball.sportCodeId ? netball : undefined);
const attachment = { customPracticeId: 4, sportCodeId: netball.sportCodeId };

const texts = { answerTitle: begun.title, answerMessage: begun.question };

// The cases follow the order in forum(): the sport of the open draft, the sport passed in, the
// sport of the attached item if it has answers, then the current sport.
it.each([
  { what: 'the forum of the saved draft', inputs: {}, forum: 'Support' },
  {
    what: 'the forum that the form was opened in',
    inputs: { ...texts, currentSport: support, attachment, hasAttachment: true },
    forum: 'Support',
  },
  {
    what: 'the sport of the attached item',
    inputs: { ...texts, attachment, hasAttachment: true, fromDrill: true },
    forum: 'Netball',
  },
  {
    what: 'the current sport otherwise',
    inputs: { ...texts, answerTitle: 'How long?' },
    forum: 'Hockey',
  },
])('posts a question to $what', async ({ inputs, forum }) => {
  leave({ ...begun, sport: support, draft: true });
  askQuestion.mockResolvedValue({ threadId: 7 });
  const { fixture } = await opened(inputs);
  await fixture.componentInstance.post();
  // The third argument is the sport that forum() has chosen.
  expect(askQuestion.mock.lastCall?.[2]).toMatchObject({ sportName: forum });
  expect(addQuestion).toHaveBeenCalledOnce();
});

it('keeps a draft open if the first words follow after its attachment', async () => {
  leave({ title: '', question: '', draft: true, sport: support });
  // With fromAnswers false, restore() leaves the given drill attached instead of taking the
  // attachment of the stored draft. An attachment on its own doesn't count as a change while both
  // texts are empty, so it is saved together with the "H".
  const { fixture, title } = await opened({
    attachment: drill,
    hasAttachment: true,
    fromAnswers: false,
  });
  title.value = 'H';
  title.dispatchEvent(new Event('input'));
  await fixture.whenStable();
  expect(left()).toMatchObject({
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
  // PickedFileService was not told of this id, as after a reload that ended the upload.
  leave({ ...begun, uploading: 'picked before the reload' });
  expect((await opened()).page.textContent).toContain('Your file is not attached');
});

it.each([
  { answer: 'No', kept: {}, isClosed: true },
  { answer: 'Yes', kept: { ...begun, draft: true }, isClosed: true },
  { answer: 'a press beside it', kept: { ...begun, draft: false }, isClosed: false },
])('asks whether to keep the question as a draft: $answer', async ({ answer, kept, isClosed }) => {
  leave({ ...begun, draft: false });
  // Answers with the role of the button that has the wanted text. "a press beside it" matches no
  // button and gives "backdrop", which the form treats as neither yes nor no.
  openAlert.mockImplementation(async ({ buttons }: { buttons: AlertButton[] }) => ({
    role: buttons.find(({ text }) => text === answer)?.role ?? 'backdrop',
  }));
  const { fixture } = await opened();
  await fixture.componentInstance.close();
  expect(left()).toMatchObject(kept);
  // An empty object in toMatchObject accepts any draft, so the removal after "No" needs this check
  // of its own.
  expect('title' in left()).toBe(answer !== 'No');
  expect(dismiss).toHaveBeenCalledTimes(Number(isClosed));
});

it('closes the question about the draft once the server has accepted the post', async () => {
  const closeAlert = vi.fn();
  // The second argument is the callback through which the form gets hold of the alert. The answer
  // has no role, so close() neither keeps nor discards the text and the form can still be posted.
  openAlert.mockImplementation(async (_, prepare) => {
    prepare({ dismiss: closeAlert });
    return {};
  });
  askQuestion.mockResolvedValue({ threadId: 7 });
  leave(begun);
  const { fixture } = await opened();
  await fixture.componentInstance.close();
  await fixture.componentInstance.post();
  expect(closeAlert).toHaveBeenCalledOnce();
});
