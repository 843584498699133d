/*
 * Tests which record a drawing is saved under when the server's version may have changed. A small
 * server is faked by shared variables: the stored drawings, whether it can be reached, and who is
 * signed in. The faked services read these variables at each call, so a test can change them
 * between two saves. Questions to the user are not shown but noted in a list, and answered with a
 * preset value.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { defer, of, throwError } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { SessionOwnerService } from '../../account/session-owner.service';
import { ApiService } from '../../core/api.service';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { CustomPracticeBean } from '../../core/records/custom-practice';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { FoldersService } from '../../folders/folders.service';
import { DrawingQuestionsService } from '../editor/drawing-questions.service';
import type { OpenDrawing } from '../editor/open-drawing';
import { OtherDevicesService } from './other-devices.service';
import { savedForm } from './saved-form';
import { sentDrawing } from './unanswered-saves.service';

/** Drawings on the server, by id. */
let stored: Record<number, { title: string; modified: string; objects: object[] }>;
let isOnline: boolean;
let questions: string[];
/** The user's answer to a question. */
let answer: string | undefined;
let signedIn: number;

const COACH = 5;

const LINE = [{ type: 'path', left: 10, id: 'a' }];
const OTHER = [{ type: 'path', left: 99, id: 'b' }];

beforeEach(() => {
  // All shared variables start afresh, so no test sees the drawings or questions of the one
  // before.
  [stored, isOnline, questions, answer, signedIn] = [{}, true, [], undefined, COACH];
  // The undefined objects vanish in JSON, so a record is sent without its drawing, which has to be
  // requested separately.
  const recordOf = (id: number) => ({
    ...stored[id],
    objects: undefined,
    customPracticeId: id,
    customType: 'CHLK',
  });
  // Paths with "Edit" return the drawing, others the record. An unknown id gives an empty object
  // or the string "error", which is how a deleted drawing looks to the service.
  const reply = (path: string, id: number) => {
    if (!stored[id]) return path.includes('Edit') ? '{}' : '"error"';
    return JSON.stringify(path.includes('Edit') ? { objects: stored[id].objects } : recordOf(id));
  };
  TestBed.configureTestingModule({
    providers: [
      {
        provide: ApiService,
        useValue: {
          // Deferred, so that the connection is checked when the request is subscribed to and not
          // when it is created.
          getKvText: (path: string, { cpId }: { cpId: number }) =>
            defer(() => (isOnline ? of(reply(path, cpId)) : throwError(() => 0))),
        },
      },
      {
        provide: FoldersService,
        useValue: {
          readNow: async () =>
            isOnline ? { media: Object.keys(stored).map((id) => recordOf(Number(id))) } : undefined,
        },
      },
      {
        provide: SessionOwnerService,
        useValue: { read: async () => (isOnline ? { account: signedIn } : undefined) },
      },
      { provide: SportDefinitionsService, useValue: {} },
      {
        provide: LoadingOverlayService,
        useValue: { during: (work: () => Promise<unknown>) => work() },
      },
      {
        provide: DrawingQuestionsService,
        useValue: {
          // Notes the reason for the question, so a test can tell a deleted drawing from a changed
          // one.
          askWhichStays: async (isGone: boolean) => {
            questions.push(isGone ? 'gone' : 'changed');
            return answer;
          },
          showOtherUserNotice: async () => void questions.push('not ours'),
        },
      },
    ],
  });
});

/**
 * Builds the sent version with the same functions as a real save, so it has the form that the
 * service compares with the server's.
 */
const asSent = (customPracticeId: number, objects: object[]) => {
  const record = Object.assign(new CustomPracticeBean(), { customPracticeId, title: 'Press' });
  const document = { objects: objects as never, template: { name: '' } };
  const drawing = { record, sportCodeId: 1, userParams: {} };
  return sentDrawing(
    savedForm(drawing, { document, picture: '', exportWidth: 600, aspectRatio: 1 }),
  );
};

const press = (modified: string, objects = LINE) => ({ title: 'Press', modified, objects });

// Each row gives the drawing's id, the objects of an unanswered save, the server's drawings, the
// expected id or result, and the expected question. In the third row, the server has drawing 7
// with other objects, so it isn't taken for the lost save and the id stays -1.
it.each([
  ['a new drawing', -1, undefined, {}, -1, ''],
  ['a drawing whose first save arrived', -1, LINE, { 7: press('1') }, 7, ''],
  ['a drawing whose first save was lost', -1, LINE, { 7: press('1', OTHER) }, -1, ''],
  ['an unchanged drawing', 7, undefined, { 7: press('1') }, 7, ''],
  ['a drawing saved here without an answer', 7, OTHER, { 7: press('2', OTHER) }, 7, ''],
  ['a drawing only renamed or moved elsewhere', 7, undefined, { 7: press('2') }, 7, ''],
  ['a drawing saved elsewhere', 7, undefined, { 7: press('2', OTHER) }, 'none', 'changed'],
  ['a drawing saved here and then elsewhere', 7, LINE, { 7: press('3', OTHER) }, 'none', 'changed'],
  ['a deleted drawing', 7, LINE, {}, 'none', 'gone'],
])(
  'before saving %s, asks the user only if it was changed or deleted elsewhere',
  async (_, id, last, there, saved, asked) => {
    stored = there;
    const record = Object.assign(new CustomPracticeBean(), { customPracticeId: id, modified: '1' });
    // The editor last knew LINE, modified at "1". With "2" and OTHER on the server, both differ,
    // so the user is asked; with "2" and LINE, only the record differs and no question comes.
    const drawing = {
      record,
      sent: signal(last && asSent(id, last)),
      stored: signal({ objects: LINE }),
      userParams: { psfId: 70, userAccountId: COACH },
      // Hands the found record straight back, so the id of a save that did arrive can be checked.
      useStoredRecord: (own: CustomPracticeBean) => own,
    } as unknown as OpenDrawing;
    const devices = TestBed.inject(OtherDevicesService);
    const found = await devices.recordToSave(drawing);
    expect([typeof found === 'object' ? found.customPracticeId : found, questions.join()]).toEqual([
      saved,
      asked,
    ]);
    // Offline, the signed-in user can't be read, which ends the check as "unread" in every row.
    isOnline = false;
    expect(await devices.recordToSave(drawing)).toBe('unread');
    // Account 6 is now signed in, but the drawing belongs to 5. This is checked before the drawing
    // is looked up, so it holds for every row too.
    [isOnline, signedIn] = [true, COACH + 1];
    expect(await devices.recordToSave(drawing)).toBe('none');
    expect(questions.at(-1)).toBe('not ours');
  },
);

// The rows combine renamed or not with redrawn or not; the title must depend on the renaming
// alone.
it.each([
  [false, OTHER, 'Trap'],
  [true, OTHER, 'Press high'],
  [false, LINE, 'Trap'],
  [true, LINE, 'Press high'],
])(
  "replaces the other device's drawing, but keeps its title unless it was renamed here: %s",
  async (isRenamed, objects, title) => {
    stored = { 7: { title: 'Trap', modified: '2', objects } };
    answer = 'replace';
    const record = {
      customPracticeId: 7,
      modified: '1',
      title: isRenamed ? 'Press high' : 'Press',
    };
    // Nothing was sent without an answer, so the search for an own save is skipped and the
    // "modified" values decide.
    const [sent, known] = [signal(undefined), signal({ objects: LINE })];
    const drawing = { record, isRenamed, sent, stored: known } as unknown as OpenDrawing;
    const found = await TestBed.inject(OtherDevicesService).recordToSave(drawing);
    expect(found).toMatchObject({ customPracticeId: 7, title });
    // OTHER differs from the known LINE and leads to one question. With LINE on the server the
    // preset answer is never used.
    expect(questions).toHaveLength(objects === OTHER ? 1 : 0);
  },
);
