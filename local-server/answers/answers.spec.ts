import { afterAll, beforeAll, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';
import { relatedQuestions } from './answers.ts';

let server: LocalServer;
let cookie = '';
beforeAll(async () => {
  server = await startLocalServer({ app: 'none' });
  const login = await fetch(
    `${server.origin}/Login.do?userName=coach@kestrova.test&password=practice`,
  );
  cookie = `JSESSIONID=${(await login.json()).kvJSession}`;
});
afterAll(() => server.close());

const ask = (fields: Record<string, string>) => {
  const query = new URLSearchParams({ scId: '1001', fscIndex: '1', ...fields });
  return fetch(`${server.origin}/drills/AskQuestion.do?${query}`, { headers: { cookie } });
};

it('keeps a question for the page of the drill that it is about', async () => {
  const asked = {
    title: 'Gates & lanes?',
    message: 'How wide\n<b>are</b> they?',
    practiceVariantId: '99',
  };
  const thread = await (await ask(asked)).json();
  expect(thread).toMatchObject({
    title: 'Gates & lanes?',
    sportName: 'Hockey',
    answersCount: 0,
    userAccount: { fullName: 'Robin Ashdown' },
    question: { message: '<p>How wide<br>&lt;b&gt;are&lt;/b&gt; they?</p>' },
  });
  expect(JSON.stringify(thread)).not.toContain('coach@kestrova.test');
  const drill = { practiceVariantId: 99, sportCodeId: 1001, words: 'Passing through gates' };
  const titles = relatedQuestions(server.store, drill).map(({ title }) => title);
  expect(titles[0]).toBe('Gates & lanes?');
  expect(titles[1]).toContain('passing');
});

it.each<Record<string, string>>([
  { title: 'Why' },
  { message: 'No' },
  { scId: '5' },
  { fscIndex: '9' },
])('takes no question with %o', async (wrong) => {
  const reply = await ask({ title: 'A good title', message: 'A good text', ...wrong });
  expect(await reply.json()).toBeNull();
});
