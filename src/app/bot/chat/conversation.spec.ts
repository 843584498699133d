/*
 * Runs a real Conversation and ConversationMemory against a scripted server, an in-memory store
 * and a fake account, then checks what was sent and shown. A test hands `conversation` the
 * server's replies, and a request takes the next one, whether it posts a question, reads the
 * conversation or returns search results. The replies must therefore stand in the order of the
 * requests. `sent` logs the requests; an empty question there means that the conversation was
 * read. Time is fake, so whatever waits on a timer goes on only when a test advances the clock.
 */
import { BehaviorSubject, of } from 'rxjs';
import { beforeEach, afterEach, expect, it, vi } from 'vitest';
import type { UserAttributesService } from '../../account/user-attributes.service';
import type { StorageService } from '../../core/storage.service';
import { type BotMessage, type BotReply, textOf, textPart } from '../bot-message';
import type { BotService } from '../bot.service';
import type { BotAttachment } from '../links/bot-attachment';
import type { BotUtilsService } from '../links/bot-utils.service';
import { Conversation } from './conversation';
import { ConversationMemory } from './conversation-memory';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const message = (id: string, role: 'user' | 'assistant', text: string): BotMessage => ({
  id,
  role,
  created_at: 1,
  thread_id: 'thread_1',
  content: [textPart(text)],
});
/**
 * Newest message first, the order that Conversation expects of the server and reverses for
 * display. The ids come from the question: talk('Hi', 'Hello') gives Hi2 and Hi1, so repeating it
 * in a later reply repeats the same messages.
 */
const talk = (question: string, reply: string): BotMessage[] => [
  message(`${question}2`, 'assistant', reply),
  message(`${question}1`, 'user', question),
];

/** A reply that doesn't arrive. */
const LOST: BotReply = {};

/** Creates a conversation with a server that sends `replies` in order. */
function conversation(
  replies: (BotReply | Promise<BotReply>)[],
  attributes = of([{ attributeId: 5, value: 'thread_1' }]),
) {
  const sent: unknown[][] = [];
  // Not empty, so a chat that was never opened still has a thread in which to look for a lost
  // question. Opening the chat or calling cleanThread replaces it.
  let thread: string | undefined = 'of another sport';
  // LOST is recognized by identity, not by being empty. A request beyond the end of the script
  // fails in the same way.
  const answer = async () => {
    const reply = replies.shift();
    return reply && reply !== LOST ? reply : Promise.reject(new Error('The line is down.'));
  };
  const bot = {
    setThreadId: (id?: string) => (thread = id),
    getThreadId: () => thread,
    hasForgotten: () => false,
    sendMessage: (question: string) => {
      sent.push([thread, question]);
      return answer();
    },
    sendToolResults: (outputs: object[], runId: string) => {
      sent.push([runId, ...outputs]);
      return answer();
    },
  } as unknown as BotService;
  const stored = new Map<string, unknown>();
  const storage = {
    getItem: async (key: string) => stored.get(key),
    setItem: async (key: string, value: unknown) => void stored.set(key, value),
    removeItem: async (key: string) => void stored.delete(key),
  } as unknown as StorageService;
  // An undefined answer counts neither as saved nor as failed: keepThread retries only after
  // `false`.
  const setAttribute = vi.fn(() => of(undefined));
  const attributeService = {
    hasKvAttribute: () => attributes,
    setAttribute,
  } as unknown as UserAttributesService;
  // Conversation looks up checkLinks at each call, so a test can replace it after the chat has
  // been created.
  const links = { checkLinks: (): BotAttachment[] => [] };
  const chat = new Conversation({
    sport: { sportName: 'Rugby', sportCodeId: 1009 },
    firstName: 'Robin',
    countQuestion: () => undefined,
    site: 'https://club.test',
    bot,
    links: links as unknown as BotUtilsService,
    notify: () => {},
    memory: new ConversationMemory('Rugby', 1, attributeService, storage),
  });
  const texts = () => chat.messages().map(textOf);
  return { chat, links, sent, setAttribute, stored, texts };
}

it('shows a question twice if it was asked twice, even if the assistant searches before it answers', async () => {
  const first = talk('Why?', 'So');
  // The same words as the first question but another id, so only the id tells the two apart.
  const again = [message('b2', 'assistant', 'As I said'), message('b1', 'user', 'Why?')];
  const search = {
    type: 'submit_tool_outputs',
    runId: 'run_1',
    submit_tool_outputs: { tool_calls: [] },
  } as unknown as BotReply;
  const { chat, texts } = conversation([first, search, [...again, ...first]], of([]) as never);
  for (const question of ['Why?', 'Why?']) {
    void chat.ask(question);
    await vi.advanceTimersByTimeAsync(20_000);
  }
  // toolComplete sends nothing while the chat is loading, which is why the clock was advanced
  // first.
  void chat.toolComplete(chat.messages().at(-1)!.tool!);
  await vi.advanceTimersByTimeAsync(20_000);
  // Expects Why?1 and b1. Three would mean that the copy shown during the search stayed beside b1;
  // one, that equal texts were merged.
  expect(texts().filter((text) => text === 'Why?')).toHaveLength(2);
});

it('sends a question only when the id of its conversation is known', async () => {
  const attributes = new BehaviorSubject<unknown>(undefined);
  const { chat, sent, texts } = conversation(
    [talk('Old', 'Reply'), [...talk('New', 'Answer'), ...talk('Old', 'Reply')]],
    attributes as never,
  );
  chat.open();
  const asking = chat.ask('New');
  // Well within the ten seconds that readThread waits, so the question must still be held back.
  await vi.advanceTimersByTimeAsync(3000);
  expect(sent).toEqual([]);
  attributes.next([{ attributeId: 5, value: 'thread_1' }]);
  await asking;
  await vi.runAllTimersAsync();
  expect(sent).toEqual([
    ['thread_1', ''],
    ['thread_1', 'New'],
  ]);
  expect(texts()).toEqual(['Old', 'Reply', 'New', 'Answer']);
});

it('keeps showing a question that is asked while the greeting is still being typed', async () => {
  const { chat, texts } = conversation([talk('Hi', 'Hello')], of('none found') as never);
  chat.open();
  await vi.advanceTimersByTimeAsync(1000);
  void chat.ask('Hi');
  // Checks every 100 ms that the question is either pending or listed: a count of 0 would be a
  // gap, 2 a duplicate.
  for (let waited = 0; waited < 20_000; waited += 100) {
    await vi.advanceTimersByTimeAsync(100);
    const shown = [...texts(), chat.pendingMessage()];
    expect(shown.filter((text) => text === 'Hi')).toHaveLength(1);
  }
  expect(texts().slice(1)).toEqual(['Hi', 'Hello']);
});

it('greets only after the earlier conversation has loaded, because a greeting hides "Try again"', async () => {
  const { chat, texts } = conversation([LOST, talk('Hi', 'Hello')]);
  chat.open();
  await vi.runAllTimersAsync();
  // The greeting's delay has passed as well, so the empty list shows that the error held the
  // greeting back.
  expect([texts(), chat.error()]).toEqual([[], 'The line is down.']);
  chat.open();
  await vi.runAllTimersAsync();
  // Three texts: the question, its reply and the greeting.
  expect([texts().length, chat.error()]).toEqual([3, undefined]);
});

it("starts a new conversation if the id of the old one isn't known after ten seconds", async () => {
  const { chat, sent } = conversation(
    [talk('Hi', 'Hello')],
    new BehaviorSubject(undefined) as never,
  );
  chat.open();
  void chat.ask('Hi');
  // One millisecond past the limit. With no id on the device either, readThread gives undefined,
  // and the question goes out without a thread.
  await vi.advanceTimersByTimeAsync(10_001);
  expect(sent).toEqual([[undefined, 'Hi']]);
});

it('cancels a run that blocks the question, once, and rejects the question', async () => {
  const refusal = { message: 'The run run_7 is active.' };
  // The second refusal answers the cancel request. It is only displayed, because cancelling again
  // for it could go on endlessly.
  const { chat, sent } = conversation([refusal, refusal]);
  await expect(chat.ask('Hi')).rejects.toThrow();
  await vi.runAllTimersAsync();
  expect(sent).toEqual([
    ['of another sport', 'Hi'],
    ['run_7', { cancel: true }],
  ]);
  expect([chat.error(), chat.isLoading()]).toEqual([refusal.message, false]);
});

it('after a new conversation has begun, ignores late replies of the old one and drops its unsent questions', async () => {
  const late = new Promise<BotReply>((resolve) =>
    setTimeout(() => resolve(talk('Hi', 'Hello')), 50),
  );
  const { chat, sent, setAttribute, texts } = conversation([late]);
  void chat.ask('Hi');
  await vi.advanceTimersByTimeAsync(10);
  chat.begin();
  // Must not be awaited before the next begin(): the question checks its turn only after a pause,
  // and by then the turn has changed.
  const second = chat.ask('Too soon');
  chat.begin();
  await expect(second).rejects.toThrow();
  await vi.runAllTimersAsync();
  expect(sent).toHaveLength(1);
  // The late reply must not lower the busy count either, since begin() has already reset it to 0.
  expect([texts(), chat.isLoading(), setAttribute.mock.calls]).toEqual([[], false, []]);
});

it('asks the assistant about a reply with only bad links, but never twice in a row', async () => {
  const { chat, links, sent } = conversation([
    talk('Hi', 'Look'),
    [
      ...talk('\u{1F64B}\u{1F3FB} Excuse me, are those links made up?', 'Or this'),
      ...talk('Hi', 'Look'),
    ],
  ]);
  links.checkLinks = () => [{ type: 'drill', valid: false, data: {} } as BotAttachment];
  await chat.ask('Hi');
  await vi.runAllTimersAsync();
  for (let count = 0; count < 3; count++) {
    // Both calls pass the first check and sleep. The first to wake makes the chat busy, so the
    // second stops at its repeated check.
    void chat.askAboutBadLinks();
    void chat.askAboutBadLinks();
    await vi.runAllTimersAsync();
  }
  expect(sent).toHaveLength(2);
});

it('continues a conversation whose id could not be saved in the account, and saves it again', async () => {
  const { chat, sent, setAttribute, stored } = conversation(
    [talk('New', 'Answer'), talk('Next', 'Answer')],
    of('none found') as never,
  );
  setAttribute.mockReturnValue(of(false) as never);
  stored.set('myRugbyBot1', { threadId: 'thread_1' });
  chat.open();
  await vi.runAllTimersAsync();
  await chat.ask('Next');
  expect(sent).toEqual([
    ['thread_1', ''],
    ['thread_1', 'Next'],
  ]);
  // Once after the history has loaded, because the account's id is empty and differs from
  // thread_1, and once after the answer, which stores the id in any case.
  expect(setAttribute).toHaveBeenCalledTimes(2);
});

it('rejects a question from another page if the user asks something else first', async () => {
  const { chat, sent } = conversation([talk('Mine', 'Answer')]);
  // The expectation is attached before the clock moves, so the rejection finds a handler. Awaiting
  // it here would hang, as cleanThread sleeps on fake time.
  const handed = expect(chat.cleanThread('Theirs')).rejects.toThrow();
  await chat.ask('Mine');
  await vi.runAllTimersAsync();
  await handed;
  expect(sent).toEqual([[undefined, 'Mine']]);
});

it.each([
  {
    what: 'takes a question whose reply was lost',
    later: [LOST, talk('Hi', 'Hello').slice(1), talk('Hi', 'Hello')],
    isTaken: true,
  },
  {
    what: 'gives a question back that has not arrived',
    later: [talk('Old', 'Reply')],
    isTaken: false,
  },
])('$what', async ({ later, isTaken }) => {
  const { chat, sent, texts } = conversation([LOST, ...later]);
  const asking = chat.ask('Hi').then(
    () => true,
    () => false,
  );
  await vi.runAllTimersAsync();
  expect(await asking).toBe(isTaken);
  expect(texts()).toEqual(isTaken ? ['Hi', 'Hello'] : []);
  // The other requests are reads with an empty question; posting 'Hi' again could ask it twice.
  expect(sent.filter(([, question]) => question === 'Hi')).toHaveLength(1);
});

const search = (id: string): BotReply => ({
  type: 'submit_tool_outputs',
  runId: id,
  submit_tool_outputs: { tool_calls: [] },
});

it('gives a question back whose search was never announced, and cancels that search at the next try', async () => {
  const lost = [message('lost1', 'user', 'Hi')];
  const refusal = { message: 'Nothing can be added while the run run_1 is active.' };
  // The first try uses four replies, the lost post and three reads. The second uses the refusal
  // and the answer to the cancel request, the third the last reply.
  const { chat, sent, texts } = conversation([
    ...[LOST, lost, lost, lost],
    ...[refusal, lost, [...talk('Hi', 'So'), ...lost]],
  ]);
  for (const error of ['send your question again', undefined]) {
    const asking = expect(chat.ask('Hi')).rejects.toThrow();
    await vi.runAllTimersAsync();
    await asking;
    expect(chat.isLoading()).toBe(false);
    if (error) expect(chat.error()).toContain(error);
    else expect(chat.error()).toBeUndefined();
  }
  // Skips the four requests of the first try. The second entry of a request is the question or the
  // first tool output.
  expect(sent.slice(4).map(([, what]) => what)).toEqual(['Hi', { cancel: true }]);
  await chat.ask('Hi');
  await vi.runAllTimersAsync();
  expect(texts().at(-1)).toBe('So');
});

it('leaves a search alone that blocks the conversation while the chat opens', async () => {
  const { chat, sent } = conversation([{ message: 'The run run_1 is active.' }]);
  chat.open();
  await vi.runAllTimersAsync();
  // The refusal names run_1, but handleRefusal cancels nothing while isOpening is true; otherwise
  // a cancel request would follow.
  expect(sent).toEqual([['thread_1', '']]);
});

it('shows nothing of an older conversation if a new one was begun on another device', async () => {
  const { chat, stored, texts } = conversation([talk('New', 'Answer')]);
  // Reversed because the device keeps messages oldest first, unlike the server's replies.
  const older = talk('Old', 'Reply').map((one) => ({ ...one, thread_id: 'thread_0' }));
  const greeting = { ...message('msg_S', 'assistant', 'Hello'), thread_id: '' };
  stored.set('myRugbyBot1', [...older.reverse(), greeting]);
  chat.open();
  // Long enough to load the history, but short of the 1500 ms after which a greeting would join
  // the list.
  await vi.advanceTimersByTimeAsync(1000);
  expect(texts()).toEqual(['New', 'Answer']);
});

it('sends results again that could not be sent, and reads on if another question has cancelled the search', async () => {
  const over = message('error1', 'assistant', 'The run run_1 has ended.');
  // The first sending of the results is lost, and the empty read shows no message of run_1. The
  // second meets `over`, which makes sendResults read the conversation instead.
  const { chat, sent, texts } = conversation([search('run_1'), LOST, [], [over], talk('Hi', 'So')]);
  await chat.ask('Hi');
  const tool = () => chat.messages().at(-1)!.tool!;
  void chat.toolComplete(tool());
  await vi.runAllTimersAsync();
  // Gets through only because the failed sending set outputSent back to false.
  void chat.toolComplete(tool());
  await vi.runAllTimersAsync();
  expect(sent.filter(([run]) => run === 'run_1')).toHaveLength(2);
  expect(texts().at(-1)).toBe('So');
  expect(texts().join()).not.toContain('has ended');
});
