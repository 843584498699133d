import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';

let server: LocalServer;
beforeAll(async () => void (server = await startLocalServer({ app: '.' })));
beforeEach(() => server.store.reset());
afterAll(() => server.close());

async function as(user: string) {
  const body = JSON.stringify({ user: `${user}@kestrova.test`, do: 'open' });
  const reply = await fetch(`${server.origin}/local/session`, { method: 'POST', body });
  const { kvJSession } = await reply.json();
  return async (action: string, query = '') => {
    const address = `${server.origin}/drills/${action}.do;jsessionid=${kvJSession}?${query}`;
    return JSON.parse(`[${(await (await fetch(address)).text()).replace(/^\w+$/, '"$&"')}]`)[0];
  };
}

interface News {
  interactionType: { name: string };
  contentType: string;
  interactionUsers: { userAccount: { firstName: string } }[];
}

it('notifies users of ratings and comments on their content, and combines equal notifications', async () => {
  const [coach, colleague, jonas] = [await as('coach'), await as('colleague'), await as('jonas')];
  const told = async () => {
    const { notifications } = await coach('Interactions/UnviewedNotifications');
    return notifications.map(({ contentType, interactionType, interactionUsers }: News) => {
      const names = interactionUsers.map(({ userAccount }) => userAccount.firstName);
      return `${names.join(' and ')} ${interactionType.name} ${contentType}`;
    });
  };
  const before = (await told()).length;
  const drawing = 'customPracticeId=600002';
  await colleague('Sketches/Rate', `${drawing}&rating=2`);
  await colleague('Sketches/Rate', `${drawing}&rating=4`);
  await jonas('Sketches/Rate', `${drawing}&rating=5`);
  await jonas('Sketches/SaveComment', `${drawing}&comment=Ours+now`);
  await coach('Sketches/FavoriteThis', drawing);
  const mine = await coach('SaveDrillComment', 'pvId=21003&comment=Tried+it');
  expect(mine.comment).toBe('Tried it');
  const list: { practiceVariantRatingId: number; userAccount: { userAccountId: number } }[] =
    await colleague('GetPracticeRatings', 'pvId=21003');
  const own = list.find(({ userAccount }) => userAccount.userAccountId === 4101);
  await colleague('ReplyToDrillComment', `pvrId=${own?.practiceVariantRatingId}&comment=And?`);
  const now = await told();
  expect(now.length - before).toBe(3);
  expect(now).toEqual(
    expect.arrayContaining([
      'Jonas and Maya rated CustomPractice',
      'Jonas commented CustomPractice',
      'Maya commented PracticeRating',
    ]),
  );
  // News of deleted content are left out.
  await coach('DeleteCustomPractice', 'cpId=600002');
  expect((await told()).length - before).toBe(1);
});

it('notifies everybody in a conversation of a reply, except its writer', async () => {
  const [coach, colleague, jonas] = [await as('coach'), await as('colleague'), await as('jonas')];
  const told = async (user: typeof coach) => {
    const { notifications } = await user('Interactions/UnviewedNotifications');
    const comments = notifications.filter(
      ({ interactionType }: News) => interactionType.name === 'commented',
    );
    const lines: string[] = comments.map(({ contentType, interactionUsers }: News) => {
      const names = interactionUsers.map(({ userAccount }) => userAccount.firstName);
      return `${names.join(' and ')}: ${contentType}`;
    });
    return lines.sort();
  };
  const before = await told(coach);
  const drawing = 'customPracticeId=600002';
  await colleague('Sketches/SaveComment', `${drawing}&comment=How+long`);
  const [{ practiceVariantRatingId: sketchRating }] = await coach(
    'Sketches/GetCustomPracticeRatings',
    drawing,
  );
  const onSketch = `pvrId=${sketchRating}&comment=Ten+minutes`;
  await coach('ReplyToDrillComment', onSketch);
  expect(await told(colleague)).toEqual(['Robin: CustomPractice']);
  await jonas('ReplyToDrillComment', onSketch);
  expect(await told(colleague)).toEqual(['Jonas and Robin: CustomPractice']);
  await colleague('ReplyToDrillComment', onSketch);
  expect(await told(jonas)).toEqual(['Maya: CustomPractice']);

  await coach('SaveDrillComment', 'pvId=21003&comment=Tried+it');
  const [{ practiceVariantRatingId: drillRating }] = await coach(
    'GetPracticeRatings',
    'pvId=21003',
  );
  await jonas('ReplyToDrillComment', `pvrId=${drillRating}&comment=And?`);
  await coach('ReplyToDrillComment', `pvrId=${drillRating}&comment=Good`);
  expect(await told(jonas)).toEqual(['Maya: CustomPractice', 'Robin: Practice']);

  const plan = 'seId=100150';
  await coach('ShareItems', `${plan}&nonMember[0]=colleague@kestrova.test`);
  await colleague('RateSession', `${plan}&rating=4`);
  await colleague('SessionRatingComment', `${plan}&comment=How+long`);
  const [{ sessionRatingId }] = await coach('JSON/SessionRatings', plan);
  await coach('ReplyToRatingComment', `srId=${sessionRatingId}&comment=An+hour`);
  expect(await told(colleague)).toContain('Robin: SessionEntity');
  expect((await told(coach)).length - before.length).toBe(3);
});
