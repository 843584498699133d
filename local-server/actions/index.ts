import type { Actions } from '../action.ts';
import type { LiveMethods } from '../live.ts';
import { liveActions } from './live.ts';
import { mailActions } from './mail.ts';
import { sessionActions } from './session.ts';
import { sportActions } from './sports.ts';
import { userActionMethods, userAttributeActions } from './user-actions.ts';

/** Every server action that the app calls, from one file per section. */
export const actions: Actions = {
  ...liveActions,
  ...mailActions,
  ...sessionActions,
  ...sportActions,
  ...userAttributeActions,
};

/** Every method of the live connection. */
export const liveMethods: LiveMethods = {
  ...userActionMethods,
};
