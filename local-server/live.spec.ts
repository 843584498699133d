import { afterAll, beforeAll, expect, it } from 'vitest';
import { accountById } from './samples/accounts.ts';
import { type LocalServer, startLocalServer } from './server.ts';

let server: LocalServer;

beforeAll(async () => void (server = await startLocalServer({ app: '.' })));
afterAll(() => server.close());

const hash = () => accountById(server.store, 4102)!.user.uniqueIdentifier;
const call = (userHash: string, uuid = 'one') => ({
  method: 'recordAction',
  category: 'usedSearch',
  userAccountId: 4102,
  userHash,
  metadata: { uuid },
});

async function post(envelope: object): Promise<string> {
  const body = new URLSearchParams({ requestData: JSON.stringify(envelope), dec: 'none' });
  const address = `${server.origin}/corvane/Websocket/Ajax.do`;
  return (await fetch(address, { method: 'POST', body })).text();
}

async function listen(): Promise<{ socket: WebSocket; heard: string[] }> {
  const address = `${server.origin.replace('http', 'ws')}/servlet/chat?ci=0&userId=4102`;
  const socket = new WebSocket(address);
  const heard: string[] = [];
  socket.onmessage = ({ data }) => void heard.push(data);
  await new Promise((resolve) => (socket.onopen = resolve));
  return { socket, heard };
}

it('answers only on sockets that have proved to belong to the account', async () => {
  const [owner, stranger] = [await listen(), await listen()];
  stranger.socket.send(JSON.stringify(call('guessed')));
  owner.socket.send(JSON.stringify(call(hash())));
  await expect.poll(() => owner.heard.length).toBe(1);
  // Pings are answered for everybody. If anything had been sent before, it would have arrived
  // first.
  stranger.socket.send(JSON.stringify({ ping: true, userAccountId: 4102 }));
  await expect.poll(() => stranger.heard).toEqual(['{"type":"Ping","message":"P"}']);
});

it('answers calls sent by HTTP on the socket, and carries out a repeated call only once', async () => {
  const { socket, heard } = await listen();
  const counts = () => heard.map((text) => JSON.parse(text).responseData.userAction.action.count);
  socket.send(JSON.stringify(call(hash(), 'two')));
  await expect.poll(() => heard.length).toBe(1);
  expect(await post(call(hash(), 'two'))).toBe('success');
  expect(await post(call(hash(), 'three'))).toBe('success');
  expect(await post(call('guessed', 'four'))).toBe('error');
  await expect.poll(() => heard.length).toBe(3);
  const [first] = counts();
  expect(counts()).toEqual([first, first, first + 1]);
});
