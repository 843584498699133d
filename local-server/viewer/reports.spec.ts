import { afterAll, beforeAll, expect, it } from 'vitest';
import { threadRecord, threads } from '../answers/answers.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { sketchFlags } from './viewer-actions.ts';

let server: LocalServer;
let session: string;

beforeAll(async () => {
  server = await startLocalServer({ app: '.' });
  const body = JSON.stringify({ user: 'coach@kestrova.test', do: 'open' });
  const reply = await fetch(`${server.origin}/local/session`, { method: 'POST', body });
  session = (await reply.json()).kvJSession;
});
afterAll(() => server.close());

const flags = 'inappropriateFlag=true&duplicateFlag=false&advertisementFlag=false';

async function report(action: string, id: string, from = session): Promise<string> {
  const address = `${server.origin}//drills/${action};jsessionid=${from}?${id}&${flags}`;
  return (await fetch(address)).text();
}

it('marks a reported message with the given reasons', async () => {
  const [thread] = threads(server.store);
  const id = `messageId=${thread.question.forumMessageId}`;
  expect(await report('ReportMessage.do', id)).toBe('success');
  const { question } = threadRecord(server.store, thread);
  expect([question.flaggedInappropriate, question.flaggedAdvertisement]).toEqual([true, false]);
  expect(await report('ReportMessage.do', 'messageId=-1')).toBe('error');
});

it('accepts reports about a drawing only from signed-in users', async () => {
  const reply = await report('Sketches/Report.do', 'customPracticeId=7', 'nobody');
  expect(reply).not.toBe('success');
  expect(sketchFlags(server.store, 7)).toEqual({});
  expect(await report('Sketches/Report.do', 'customPracticeId=7')).toBe('success');
  const seen = sketchFlags(server.store, 7);
  expect(seen.flaggedInappropriateMilliseconds).toBeGreaterThan(0);
  expect(seen.flaggedAdvertisementMilliseconds).toBeUndefined();
});
