import { type ActionRequest, type Actions, openJson, Reply } from '../action.ts';
import { readRecord } from '../incoming.ts';
import type { ServerSection } from '../section.ts';
import { answerTo, answerToResults, type Turn } from './script.ts';
import { addMessage, assistantThreads, newName, type Thread } from './thread.ts';
import { sportByName } from './true-links.ts';

/** A request of the app: a question, the results of tools, or an order to cancel a run. */
interface Post {
  threadId?: string;
  userQuery?: string;
  additionalInstructions?: string;
  runId?: string;
  tool_outputs?: { tool_call_id?: string; output?: string; cancel?: boolean }[];
}

/** Most characters of a request; the results of searches are the longest. */
const LONGEST_BODY = 1_000_000;

const refusal = (message: string, status = 200) => new Reply({ message }, status);
const messagesOf = ({ messages }: Thread) => [...messages].reverse();

function receive(request: ActionRequest): unknown {
  const { body, store, pathParams } = request;
  if (body.length > LONGEST_BODY) return refusal('This is too long.', 413);
  const post = readRecord<Post>(body) ?? {};
  const sport = pathParams[0];
  const known = assistantThreads(store).find(({ id }) => id === post.threadId);
  if (post.threadId && known?.sport !== sport) {
    return refusal(`There is no conversation ${post.threadId} about ${sport}.`, 404);
  }
  if (known && post.tool_outputs) return takeResults(known, post);
  if (known?.run && (post.runId || post.userQuery)) {
    return refusal(`Nothing can be added while the run ${known.run.id} is active.`);
  }
  if (known && !post.userQuery) return messagesOf(known);
  return ask(request, known ?? { id: newName('thread'), sport, messages: [] }, post);
}

function ask(request: ActionRequest, thread: Thread, post: Post): unknown {
  const { pageOrigin, store } = request;
  const sport = sportByName(store, thread.sport);
  if (!sport) return refusal(`Nobody here knows ${thread.sport}.`, 404);
  const question = post.userQuery ?? '';
  const name =
    /^Always call the user (.+)\.$/.exec(post.additionalInstructions ?? '')?.[1] ?? 'coach';
  const host = pageOrigin.replace(/^https?/, 'https');
  // A long text would keep the server busy for seconds.
  const asked = question.slice(0, 500);
  const turn = answerTo({ question: asked, name, sport, host, store, thread });
  if ('status' in turn) return new Reply(turn.body, turn.status);
  const threads = assistantThreads(store);
  if (!threads.includes(thread)) threads.push(thread);
  addMessage(thread, 'user', question);
  return take(thread, turn);
}

function take(thread: Thread, turn: Exclude<Turn, { status: number }>): unknown {
  const id = newName('run');
  if ('text' in turn) {
    addMessage(thread, 'assistant', turn.text, id);
    return messagesOf(thread);
  }
  const { calls } = turn;
  thread.run = { id, calls };
  return {
    type: 'submit_tool_outputs',
    runId: id,
    threadId: thread.id,
    submit_tool_outputs: { tool_calls: calls },
  };
}

function takeResults(thread: Thread, { runId, tool_outputs: outputs = [] }: Post): unknown {
  const { run } = thread;
  const isCancelled = outputs.some(({ cancel }) => cancel);
  // Cancelling a run that has already ended succeeds.
  if (run?.id !== runId) {
    return isCancelled ? messagesOf(thread) : refusal(`The run ${runId} has ended.`, 400);
  }
  if (!isCancelled) {
    const missing = run?.calls.find(({ id }) => !outputs.some((each) => each.tool_call_id === id));
    if (missing) return refusal(`The result of ${missing.function.name} is missing.`, 400);
    addMessage(
      thread,
      'assistant',
      answerToResults(
        outputs.map(({ output }) => output),
        thread,
      ),
      runId,
    );
  }
  thread.run = undefined;
  return messagesOf(thread);
}

const actions: Actions = {
  'assistant/*': openJson(receive),
};

export const assistantSection: ServerSection = { actions };
