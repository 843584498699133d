import { afterAll, beforeAll, expect, it } from 'vitest';
import { ratings } from '../drills/ratings.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { relatedQuestions, threadById } from './answers.ts';

let server: LocalServer;
beforeAll(async () => {
  server = await startLocalServer({ app: 'none' });
});
afterAll(() => server.close());

const PRESSING = 52_005;
type Fields = Record<string, string | number>;

/** Calls actions as one of the sample users. Replies that aren't JSON are returned as text. */
async function as(name: string) {
  const body = JSON.stringify({ user: `${name}@kestrova.test`, do: 'open' });
  const opened = await fetch(`${server.origin}/local/session`, { method: 'POST', body });
  const cookie = `JSESSIONID=${(await opened.json()).kvJSession}`;
  return async (action: string, fields: Fields, method = 'GET') => {
    const query = new URLSearchParams(fields as Record<string, string>);
    const isPost = method === 'POST';
    const reply = await fetch(`${server.origin}/${action}${isPost ? '' : `?${query}`}`, {
      method,
      headers: { cookie },
      ...(isPost && { body: query }),
    });
    const text = await reply.text();
    try {
      return JSON.parse(text);
    } catch {
      return text;
    }
  };
}

const list = async (name: string): Promise<{ threadId: number }[]> =>
  (await as('coach'))('drills/answers/generated_files/json/jsonImport.jsp', { jsonFile: name });
const idsIn = async (name: string) => (await list(name)).map(({ threadId }) => threadId);

const question = {
  scId: 1001,
  fscIndex: 1,
  title: 'Gates & lanes?',
  message: 'How wide\n<b>are</b> they?',
};

it("shows a new question in the forum's lists, in the feed and on the page of its drill", async () => {
  const coach = await as('coach');
  const thread = await coach('drills/AskQuestion.do', { ...question, practiceVariantId: 99 });
  expect(thread).toMatchObject({
    title: 'Gates & lanes?',
    sportName: 'Hockey',
    answersCount: 0,
    userAccount: { fullName: 'Robin Ashdown' },
    question: { message: '<p>How wide<br>&lt;b&gt;are&lt;/b&gt; they?</p>' },
  });
  expect(JSON.stringify(thread)).not.toContain('coach@kestrova.test');
  const drill = { practiceVariantId: 99, sportCodeId: 1001, text: 'Passing through gates' };
  const titles = relatedQuestions(server.store, drill).map(({ title }) => title);
  expect(titles[0]).toBe('Gates & lanes?');
  expect(titles[1]).toContain('passing');
  expect(await idsIn('HockeyUnanswered.html')).toContain(thread.threadId);
  const feed = await (await as('colleague'))('drills/TrendingContent.do', { scId: 1001 });
  expect(feed[0]).toMatchObject({ contentType: 'QUESTION', contentId: thread.threadId });
});

it('lists a question below the drawing that it is about, and shows its latest answer in the feed', async () => {
  const { question: asked } = threadById(server.store, PRESSING)!;
  asked.customPracticeIds.push(600_001);
  const drawing = { customPracticeId: 600_001, sportCodeId: 1001, text: '' };
  expect(relatedQuestions(server.store, drawing)).toMatchObject([{ threadId: PRESSING }]);
  const jonas = await as('jonas');
  const words = { threadId: PRESSING, answer: 'Count to three, then press together.' };
  await jonas('drills/AnswerQuestion.do', words);
  const feed = await jonas('drills/TrendingContent.do', { scId: 1001 });
  const item = feed.find(({ contentId }: { contentId: number }) => contentId === PRESSING);
  expect(item.content.answer.message).toContain('Count to three');
});

it.each<Fields>([{ title: 'Why' }, { message: 'No' }, { scId: 5 }, { fscIndex: 9 }])(
  'refuses a question with %o',
  async (wrong) => {
    const coach = await as('coach');
    expect(await coach('drills/AskQuestion.do', { ...question, ...wrong })).toBeNull();
  },
);

it('notifies the asker and those who watch a question of a new answer, and takes it off the unanswered list', async () => {
  const [coach, jonas, maya] = await Promise.all(['coach', 'jonas', 'colleague'].map(as));
  const { threadId } = await coach('drills/AskQuestion.do', question);
  expect(await maya('drills/Thread/Watch.do', { threadId })).toBe('success');
  const words = { threadId, answer: 'Two metres, and one for the good ones.' };
  expect(await jonas('drills/AnswerQuestion.do', words, 'POST')).toBe('success');
  for (const reader of [coach, maya]) {
    const { notifications } = await reader('drills/Interactions/UnviewedNotifications.do', {});
    expect(notifications[0]).toMatchObject({
      interactionType: { name: 'responded' },
      question: { threadId, answersCount: 1 },
    });
  }
  expect(await idsIn('HockeyUnanswered.html')).not.toContain(threadId);
  expect(await idsIn('HockeyMostRecentlyAnswered.html')).toContain(threadId);
});

it('shows comments and replies also in the copy of the top answer', async () => {
  const [coach, maya] = await Promise.all(['coach', 'colleague'].map(as));
  const { messages } = await coach('drills/OpenQuestion.do', { tId: PRESSING });
  const { forumMessageId } = messages[0];
  const top = { threadId: PRESSING, acceptedAnswerId: forumMessageId, score: 5, userId: 4101 };
  expect(await maya('drills/Thread/SetThisAnswerAccepted.do', top)).toBe(false);
  expect(await coach('drills/Thread/SetThisAnswerAccepted.do', top)).toBe(true);
  const said = { forumMessageId, commentText: 'Half & half?' };
  const { commentId } = await maya('drills/Thread/CommentOnForumMessage.do', said);
  const reply = { ...said, rootCommentId: commentId, commentText: 'A third.' };
  await coach('drills/Thread/ReplyToForumMessageComment.do', reply);
  const after = await coach('drills/OpenQuestion.do', { tId: PRESSING });
  const comments = [{ comment: 'Half &amp; half?', replies: [{ comment: 'A third.' }] }];
  expect(after.acceptedAnswer).toMatchObject({ forumMessageId, acceptedAnswerScore: 5, comments });
  expect(after.messages[0]).toMatchObject({ comments });
});

it('refuses replies to comments that staff have deleted, in the forum and on drills', async () => {
  const [coach, staff] = await Promise.all(['coach', 'staff'].map(as));
  const { question: asked } = await coach('drills/OpenQuestion.do', { tId: PRESSING });
  const { forumMessageId } = asked;
  const words = { forumMessageId, commentText: 'Half & half?' };
  const { commentId } = await coach('drills/Thread/CommentOnForumMessage.do', words);
  const rated = ratings(server.store).find(({ comment }) => comment && !comment.deletorDate)!;
  const replies: [string, Fields][] = [
    ['drills/Thread/ReplyToForumMessageComment.do', { ...words, rootCommentId: commentId }],
    ['drills/ReplyToDrillComment.do', { pvrId: rated.practiceVariantRatingId, comment: 'Yes' }],
  ];
  for (const reply of replies) expect(await coach(...reply)).toHaveProperty('commentId');
  for (const id of [commentId, rated.comment!.commentId])
    expect(await staff('drills/DeleteComment.do', { commentId: id })).toBe('success');
  expect(rated.comment!.comment).toBe('');
  for (const reply of replies) expect([null, 'error']).toContain(await coach(...reply));
});

it('gives a new comment a higher id than older ones, because the app finds new comments by their id', async () => {
  const coach = await as('coach');
  const { question: asked } = await coach('drills/OpenQuestion.do', { tId: 52_005 });
  const said = { forumMessageId: asked.forumMessageId, commentText: 'Half & half?' };
  const { commentId } = await coach('drills/Thread/CommentOnForumMessage.do', said);
  expect(commentId).toBeGreaterThan(asked.comments.at(-1).commentId);
});

it('lets pupils read the forum but not write in it', async () => {
  const pupil = await as('class');
  const { question: asked } = await pupil('drills/OpenQuestion.do', { tId: PRESSING });
  const { forumMessageId } = asked;
  const answer = { threadId: PRESSING, answer: 'A long enough answer.' };
  expect(await pupil('drills/AskQuestion.do', question)).toBeNull();
  expect(await pupil('drills/AnswerQuestion.do', answer, 'POST')).toBe('error');
  const comment = { forumMessageId, commentText: 'Hello there' };
  expect(await pupil('drills/Thread/CommentOnForumMessage.do', comment)).toBeNull();
});

it('lets only staff move, correct and delete questions and answers', async () => {
  const [coach, staff] = await Promise.all(['coach', 'staff'].map(as));
  const { pageName, messages } = await staff('drills/OpenQuestion.do', { tId: 52_002 });
  expect(messages[0].userAccount.email).toContain('@');
  const categories = await staff('drills/AnswersForum/LoadCategories.do', { tId: 52_002 });
  const category = categories.find(
    (one: { sportLanguage: { languageName: string } }) =>
      one.sportLanguage.languageName === 'Netball',
  );
  const target = { tId: 52_002, fsclId: category.id };
  expect(await coach('drills/AnswersForum/ChangeCategory.do', target)).toBe('error.jsp');
  expect(await staff('drills/AnswersForum/ChangeCategory.do', target)).toBe('success');
  const moved = await coach('drills/OpenQuestion.do', { pn: pageName });
  expect(moved).toMatchObject({ threadId: 52_002, sportName: 'Netball' });
  expect(moved.pageName).not.toBe(pageName);

  const messageId = messages[0].forumMessageId;
  const text = { messageId, fmMessage: '<p>Corrected</p>' };
  expect(await coach('drills/UpdateAnswer.do', text, 'POST')).toBe('Admin access is required');
  expect(await staff('drills/UpdateAnswer.do', text, 'POST')).toBe('success');
  expect(threadById(server.store, 52_002)?.answers[0].message).toBe('<p>Corrected</p>');
  expect(await coach('drills/DeleteAnswer.do', { messageId })).toBe('Admin access is required');
  expect(await staff('drills/DeleteAnswer.do', { messageId })).toBe('success');
  expect(await staff('drills/DeleteThread.do', { threadId: 52_002 })).toBe('success');
  expect(await idsIn('NetballNewest.html')).not.toContain(52_002);
});

it.each([
  {
    kind: 'drawing',
    make: ['SaveCustomPractice', { title: 'Only ours' }],
    id: 'customPracticeId',
    list: 'chalkBoardIds',
    open: ['JSON/CustomPractice', 'cpId'],
  },
  {
    kind: 'plan',
    make: ['Planner/Save', { planner: '{"title":"Only ours"}' }],
    id: 'sessionEntityId',
    list: 'sessionIds',
    open: ['Planner/Open', 'seId'],
  },
] as const)(
  'lets others open a private $kind while an answer of its owner has it attached',
  async ({ id: idName, list, make, open }) => {
    const [coach, maya, jonas, staff] = await Promise.all(
      ['coach', 'colleague', 'jonas', 'staff'].map(as),
    );
    const id = (await coach(`drills/${make[0]}.do`, make[1], 'POST'))[idName];
    const contentIds = JSON.stringify({ [list]: [id] });
    const isShown = async () => {
      const shown = await jonas('drills/JSON/GetContent.do', { contentIds });
      const opened = await jonas(`drills/${open[0]}.do`, { [open[1]]: id });
      return [shown, opened].map((reply) => JSON.stringify(reply).includes('Only ours'));
    };
    const answer = { threadId: PRESSING, answer: 'This is what we do.', [idName]: id };
    await maya('drills/AnswerQuestion.do', answer, 'POST');
    expect(await isShown()).toEqual([false, false]);
    await coach('drills/AnswerQuestion.do', answer, 'POST');
    expect(await isShown()).toEqual([true, true]);
    const { forumMessageId: messageId } = threadById(server.store, PRESSING)!.answers.at(-1)!;
    await staff('drills/DeleteAnswer.do', { messageId });
    expect(await isShown()).toEqual([false, false]);
  },
);

it('serves only the known list files', async () => {
  const five = await list('NetballNewest.html');
  expect(five).toHaveLength(5);
  expect(await list('../../samples/accounts.ts')).toBe('');
  expect(await idsIn('HockeyNewest.html')).not.toContain(52_013);
});
