import { noteSport } from '../account/session.ts';
import {
  type ActionRequest,
  type Actions,
  jsonField,
  numberField,
  openJson,
  openText,
  Reply,
} from '../action.ts';
import { sports } from '../core/sports.ts';
import { drillById, toFeedRecord, markup } from '../drills/library.ts';
import { asOpened } from '../planner/opened-plan.ts';
import { planFor } from '../planner/rights.ts';
import type { Account } from '../samples/accounts.ts';
import { sketchFor } from '../sketches/rights.ts';
import { sketchRecord } from '../sketches/sketch.ts';
import { pageOf, SUPPORT, threadById, threadByPage, threadRecord, threads } from './answers.ts';
import { faqSections } from './samples/faq.ts';
import type { Thread } from './samples/thread.ts';

const HOUR = 3_600_000;

type PublicRequest = ActionRequest & { account?: Account };

function openQuestion(request: PublicRequest): unknown {
  const { fields, store } = request;
  const page = fields.get('pn');
  const thread = page ? threadByPage(store, page) : threadById(store, numberField(request, 'tId'));
  if (!thread) return new Reply('', 404);
  countView(thread, request.account);
  return threadRecord(store, thread, request);
}

/** Counts a view, unless the same user has looked at the thread within the last hour. */
function countView(thread: Thread, account: Account | undefined): void {
  const reader = account?.user.userAccountId ?? 0;
  const last = thread.seen?.[reader] ?? 0;
  if (Date.now() - last > HOUR) thread.viewed += 1;
  thread.seen = { ...thread.seen, [reader]: Date.now() };
}

/** The lists of the forum, and which threads each one contains. */
const lists: Record<string, (all: Thread[]) => Thread[]> = {
  MostRecentlyAnswered: (all) => all.filter(({ answers }) => answers.length),
  Newest: (all) => all,
  MostRead: (all) => all.filter(({ viewed }) => viewed > 50),
  Unanswered: (all) => all.filter(({ answers }) => !answers.length),
};

/**
 * Returns the content of a list file such as "HockeyNewest.html", made from the current threads.
 */
function listFile(request: PublicRequest): unknown {
  const { account, fields, store } = request;
  const wanted = fields.get('jsonFile');
  for (const { SportCodeId, SubscriptionSportName } of sports(store)) {
    const name = SubscriptionSportName.replace(' ', '-');
    const type = Object.keys(lists).find((list) => `${name}${list}.html` === wanted);
    if (!type) continue;
    noteSport(account, SportCodeId);
    const all = threads(store).filter(
      ({ sportCodeId, unlisted }) => sportCodeId === SportCodeId && !unlisted,
    );
    return lists[type](all).map((thread) => {
      const { messages, ...record } = threadRecord(store, thread, request);
      return { ...record, messages: messages.slice(-1) };
    });
  }
  return new Reply('', 404);
}

/**
 * Returns drills, drawings and plans by their ids, for the forum and the assistant. Ids can come
 * from pasted links, so only those are returned that the person may see.
 */
function attachedContent(request: PublicRequest): unknown {
  const { person, store } = request;
  const ids = jsonField<Record<string, number[]>>(request, 'contentIds') ?? {};
  const read = (name: string, find: (id: number) => object | undefined) =>
    Object.fromEntries((ids[name] ?? []).map((id) => [id, find(Number(id))]));
  return {
    drills: read('drillIds', (id) => {
      const drill = drillById(store, id);
      return (
        drill && { ...toFeedRecord(store, drill), coachingPoints: markup(drill.coachingPoints) }
      );
    }),
    chalkBoards: read('chalkBoardIds', (id) => {
      const sketch = sketchFor(person, id);
      return sketch && sketchRecord(store, sketch);
    }),
    sessions: read('sessionIds', (id) => {
      const plan = planFor(person, id);
      return plan && asOpened(person, plan);
    }),
  };
}

function faq({ store }: PublicRequest): unknown {
  const support = threads(store).filter(({ sportCodeId }) => sportCodeId === SUPPORT);
  return faqSections.map(({ content, heading }) => ({
    heading,
    content: content.map(({ opens, ...item }) => {
      const thread = support.find(({ title }) => title === opens.title);
      return { ...item, targetUrl: thread ? pageOf(thread) : '' };
    }),
  }));
}

export const readingActions: Actions = {
  'drills/OpenQuestion.do': openJson(openQuestion),
  'drills/answers/generated_files/json/jsonImport.jsp': openJson(listFile),
  'drills/JSON/GetContent.do': openJson(attachedContent),
  'drills/layout/2021/faq-data/faq.json': openJson(faq),
  /** Opens a shared link to a question in the app. */
  'drills/answers/*/*/*': openText(
    ({ pathParams }) => new Reply('', 302, { location: `/app/answers/${pathParams.join('/')}` }),
  ),
  /** Stands in for the video host's description of a help video. */
  'corvane/data/video/vimeoSnippet.jsp': openText(({ fields }) => {
    const id = /^(\d+)\.json$/.exec(fields.get('vId') ?? '')?.[1];
    return JSON.stringify(id ? [{ thumbnail_medium: `/vi/${id}/hqdefault.jpg` }] : []);
  }),
};
