import { expect, it } from 'vitest';
import { defaultSettings } from '../../../core/settings';
import { chatAppLink } from './chat-app-link';
import { administeredGroups } from './side-menu.component';

const groups = [
  { voucherId: 1, voucherAdmin: true },
  { voucherId: 2, voucherAdmin: false },
  { voucherId: 3, voucherAdmin: true },
];

it.each([
  { name: 'those one administers', record: { voucherGroups: groups }, ids: [1, 3] },
  {
    name: 'none for a pupil',
    record: { voucherGroups: groups, userProfile: { userProfileId: 1, studentProfile: true } },
    ids: [],
  },
  { name: 'none without groups', record: {}, ids: [] },
])('finds the groups whose tools a user is offered: $name', ({ record, ids }) => {
  expect(administeredGroups(record).map(({ voucherId }) => voucherId)).toEqual(ids);
});

it('links to the chat product if its address is configured', () => {
  const settings = defaultSettings('https://kestrova.test');
  expect(chatAppLink(settings)).toBeUndefined();
  const link = chatAppLink({
    ...settings,
    chatLinkService: 'https://go.kestrova.test/',
    chatWebApp: 'https://chat.kestrova.test/?a=1&b=2',
    chatIosBundle: 'test.chat',
  });
  expect(Object.fromEntries(new URL(link ?? '').searchParams)).toEqual({
    link: 'https://chat.kestrova.test/?a=1&b=2',
    ibi: 'test.chat',
    isi: '',
    apn: '',
  });
});
