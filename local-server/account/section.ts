import type { ServerSection } from '../section.ts';
import { accountActions } from './account-actions.ts';
import { networkActions } from './networks.ts';
import { ownAccountActions } from './own-account.ts';
import { registrationActions } from './registration.ts';
import { sessionActions } from './session.ts';
import { userActionMethods, userAttributeActions } from './user-actions.ts';

export const accountSection: ServerSection = {
  actions: {
    ...accountActions,
    ...networkActions,
    ...ownAccountActions,
    ...registrationActions,
    ...sessionActions,
    ...userAttributeActions,
  },
  live: userActionMethods,
};
