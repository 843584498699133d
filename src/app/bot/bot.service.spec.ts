import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it, vi } from 'vitest';
import { SETTINGS } from '../core/settings';
import { BotService } from './bot.service';

const server = vi.fn<typeof fetch>();
let bot: BotService;

beforeEach(() => {
  vi.stubGlobal('fetch', server.mockReset());
  TestBed.configureTestingModule({
    providers: [{ provide: SETTINGS, useValue: { assistantServer: 'https://bots.test' } }],
  });
  bot = TestBed.inject(BotService);
});

const answer = (body: string, status = 200) =>
  server.mockImplementation(async () => new Response(body, { status }));
const lastSent = () => JSON.parse(`${server.mock.lastCall?.[1]?.body}`);

it('sends only the question and instructions, without cookies, and keeps one conversation per sport', async () => {
  answer('[]');
  const ask = async (sport: string) => {
    await bot.sendMessage('Hi', 'Call me Robin', sport);
    return lastSent();
  };
  expect(await ask('ice hockey')).toEqual({
    userQuery: 'Hi',
    additionalInstructions: 'Call me Robin',
  });
  const [address, { credentials, headers }] = server.mock.lastCall as [string, RequestInit];
  expect(address).toMatch(/^https:\/\/bots\.test\/assistant\/ice%20hockey\?dt=\d+$/);
  expect([credentials, headers]).toEqual(['omit', { 'Content-Type': 'application/json' }]);

  bot.setThreadId('thread_1', 'rugby');
  expect((await ask('rugby')).threadId).toBe('thread_1');
  expect(await ask('netball')).not.toHaveProperty('threadId');
});

it.each([
  ['{"message":"Too hot"}', 'Too hot'],
  ['{}', 'There was an error fetching the response.'],
])("shows the server's error %s as a message of the assistant", async (body, text) => {
  answer(body, 500);
  const [message] = (await bot.sendMessage('Hi', '', 'rugby')) as { content: object[] }[];
  expect(message.content).toEqual([{ type: 'text', text: { value: text, annotations: [] } }]);
});

it.each([
  ['an HTML page', '<html>', 502],
  ['a message without content', '[{"id":"1","role":"assistant"}]', 200],
  ['an empty text', '[{"id":"1","content":[{"type":"text","text":{}}]}]', 200],
  ['a request without tool calls', '{"type":"submit_tool_outputs","runId":"run_1"}', 200],
])('rejects a reply with %s', async (_, body, status) => {
  answer(body, status);
  await expect(bot.sendMessage('Hi', '', 'rugby')).rejects.toThrow();
});

it('gives up on a server that stays silent', async () => {
  const limit = new AbortController();
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(limit.signal);
  server.mockImplementation(
    (_, options) =>
      new Promise((_resolve, reject) => {
        options?.signal?.addEventListener('abort', () => reject(options.signal?.reason));
      }),
  );
  const reply = bot.sendMessage('Hi', '', 'rugby');
  limit.abort(new DOMException('', 'TimeoutError'));
  await expect(reply).rejects.toThrow();
  timeout.mockRestore();
});
