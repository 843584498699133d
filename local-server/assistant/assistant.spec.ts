/*
 * Tests the assistant over HTTP against one running server that all tests share. They stay apart
 * because a question without a thread id starts a new conversation, while follow-ups pass on the
 * id from the first reply. Replies come from a fixed script, so the expected words depend on the
 * order of its entries and on the sample data.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';

let server: LocalServer;
let address: string;
beforeAll(async () => {
  server = await startLocalServer({ app: '.' });
  const settings = await (await fetch(`${server.origin}/settings.json`)).json();
  address = settings.assistantServer;
});
afterAll(() => server.close());

async function post(body: object, sport = 'hockey') {
  const reply = await fetch(`${address}/assistant/${sport}?dt=1`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', origin: server.origin },
    body: JSON.stringify(body),
  });
  // A body that isn't JSON becomes undefined, so a test can still check the status.
  return { status: reply.status, body: await reply.json().catch(() => undefined) };
}
/**
 * JSON.stringify leaves out an undefined `threadId`, and an undefined `sport` falls back to
 * hockey.
 */
const ask = (userQuery: string, threadId?: string, sport?: string) =>
  post({ userQuery, threadId, additionalInstructions: 'Always call the user Robin.' }, sport);
const textOf = (message: { content: { text: { value: string } }[] }) =>
  message.content[0].text.value;

it('answers at a host of its own and accepts requests from pages of other origins', async () => {
  expect(new URL(address).host).not.toBe(new URL(server.origin).host);
  const leave = await fetch(`${address}/assistant/hockey`, { method: 'OPTIONS' });
  expect(leave.headers.get('access-control-allow-headers')).toBe('content-type');
});

it('keeps conversations apart and returns the newest message first', async () => {
  const { body: first } = await ask('How do I begin?');
  expect(first.map(({ role }: { role: string }) => role)).toEqual(['assistant', 'user']);
  expect(textOf(first[0])).toContain("I can't answer that, Robin");
  const [{ thread_id: id }] = first;
  expect((await ask('And then?', id)).body.length).toBe(4);
  // An empty question adds no message: the count stays at two questions and two replies.
  expect((await ask('', id)).body.length).toBe(4);
  expect((await ask('And then?', id, 'netball')).status).toBe(404);
  expect((await ask('And then?')).body[0].thread_id).not.toBe(id);
});

it('refuses questions while it waits for search results', async () => {
  const { body: wish } = await ask('I need two shooting drills, please');
  const [call] = wish.submit_tool_outputs.tool_calls;
  expect(JSON.parse(call.function.arguments)).toEqual({ query: 'shooting drills' });
  const { threadId, runId } = wish;
  const refused = await ask('Hello?', threadId);
  expect(refused).toMatchObject({
    status: 200,
    body: { message: expect.stringMatching(`${runId} is active`) },
  });
  // The app returns a tool's list as JSON text within the JSON body, so it is encoded twice.
  const output = JSON.stringify([{ title: 'Near post', url: 'https://a/b-H1.jsp' }]);
  const results = { threadId, runId, tool_outputs: [{ tool_call_id: call.id, output }] };
  expect(textOf((await post(results)).body[0])).toContain('[Near post](https://a/b-H1.jsp)');

  const { body: second } = await ask('Some videos', threadId);
  await post({ threadId, runId: second.runId, tool_outputs: [{ cancel: true }] });
  // Two questions with replies and the cancelled one without make five; the refused "Hello?" was
  // not kept.
  expect((await ask('Hello?', threadId)).body).toHaveLength(5);
});

it('links to drills on the main host', async () => {
  const { body } = await ask('ten, please');
  // The question goes to the assistant's own host, yet the links have to name localhost.
  const links = textOf(body[0]).match(/https:\/\/localhost:\d+\/drills\/[^)]+\.jsp/g);
  expect(links).toHaveLength(10);
});

// Covers the straight and the curly apostrophe; the possessive word must not end up in the query.
it.each(["children's passing drills", 'The players’ passing drills'])(
  'understands "%s"',
  async (question) => {
    const { body } = await ask(question);
    const [call] = body.submit_tool_outputs.tool_calls;
    expect(JSON.parse(call.function.arguments)).toEqual({ query: 'passing drills' });
  },
);

// The last three have no match in the help centre. Those with "How" and "Where" then stop at the
// admission, which comes before the entry for plans; "What" passes it and gets a plan.
it.each([
  ['How do I add a drill to a plan?', /choose “Add to Clipboard”/],
  ['How can I share my session?', /choose “Share Plan”/],
  ['Where are my plans?', /In “Folders”/],
  ['How do I create a session plan?', /take a template/],
  ['How do I upload a video?', /choose “Add File”/],
  ['How do I add a player to my team?', /I can't answer that/],
  ['Where can I buy a plan?', /I can't answer that/],
  ['What plans do you have?', /Have a look at this plan/],
])('answers questions about the app only from the help centre: "%s"', async (question, reply) => {
  expect(textOf((await ask(question)).body[0])).toMatch(reply);
});

it("remembers the topic of a conversation and says so when it can't answer", async () => {
  const { body: first } = await ask('A warm up for 14 girls');
  const [{ thread_id: id }] = first;
  expect(textOf(first[0])).toMatch(/\*\*warm up\*\*[\s\S]*Gates Race[\s\S]*14 girls/);
  // The order matters, as each question changes the conversation. The first leaves a suggested
  // topic behind, and the last sets the topic to "shoot".
  for (const [question, reply] of [
    ['How long is a U14 match?', /I can't answer that, Robin.*Shall I look for/],
    ['Something for a rainy day', /nothing for \*\*rainy day\*\* in the hockey library/],
    ['How do I print a plan?', /choose “Print \/ PDF”/],
    ['Thanks!', /welcome, Robin/],
    ['Who may shoot?', /drills for \*\*shoot\*\*/],
  ] as const) {
    expect(textOf((await ask(question, id)).body[0]), question).toMatch(reply);
  }
  // Names no topic, so the search has to use the one that "Who may shoot?" left in the
  // conversation.
  const { body: wish } = await ask('Yes please', id);
  const [call] = wish.submit_tool_outputs.tool_calls;
  expect(JSON.parse(call.function.arguments)).toEqual({ query: 'shoot drills' });
});
