import { expect, it } from 'vitest';
import { findAccount } from '../local-server/samples/accounts.ts';
import { control, localServer, openApp } from './support/browser.ts';

const COACH = { user: 'coach@kestrova.test' };

it('has one live connection again 5 s after it was cut or closed', async () => {
  const page = await openApp('/app/home', { ...COACH, clock: true });
  const { live } = localServer();
  const connected = () => expect.poll(() => live.connections(4101)).toBe(1);
  await expect.poll(() => live.calls.map(({ method }) => method)).toContain('getUserActions');
  await connected();
  for (const order of [{ do: 'socket' }, { do: 'socket', code: 4501 }]) {
    await control('session', { ...COACH, ...order });
    await expect.poll(() => live.connections(4101)).toBe(0);
    await page.clock.runFor(5000);
    await connected();
  }
});

it('records the first use of the phone app as soon as the user is known', async () => {
  await openApp('/app/home', { ...COACH, phone: true });
  const summary = () => findAccount(localServer().store, COACH.user)?.notificationSummary;
  await expect.poll(summary).toEqual({ androidAppLogin: true });
});
