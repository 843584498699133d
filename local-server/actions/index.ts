import type { Actions } from '../action.ts';
import type { LiveMethods } from '../live.ts';
import { folderActions } from '../folders/actions.ts';
import { sketchActions } from '../sketches/actions.ts';
import { uploadActions, uploadMethods } from '../sketches/uploads.ts';
import { accountActions } from './account.ts';
import { answerActions } from './answers.ts';
import { drillActions } from './drills.ts';
import { frameActions } from './frame.ts';
import { liveActions } from './live.ts';
import { mailActions } from './mail.ts';
import { networkActions } from './networks.ts';
import { notificationActions } from './notifications.ts';
import { plannerActions } from './planner.ts';
import { prebuiltActions } from './prebuilt.ts';
import { publishedPlanActions } from './published-plans.ts';
import { ratingActions } from './ratings.ts';
import { pictureActions } from './pictures.ts';
import { registrationActions } from './registration.ts';
import { pushActions } from './push.ts';
import { sessionActions } from './session.ts';
import { settingsActions } from './settings.ts';
import { sportActions } from './sports.ts';
import { userActionMethods, userAttributeActions } from './user-actions.ts';
import { viewerActions } from './viewer.ts';

/** Every server action that the app calls, from one file per section. */
export const actions: Actions = {
  ...accountActions,
  ...answerActions,
  ...drillActions,
  ...folderActions,
  ...frameActions,
  ...liveActions,
  ...mailActions,
  ...networkActions,
  ...notificationActions,
  ...plannerActions,
  ...prebuiltActions,
  ...publishedPlanActions,
  ...ratingActions,
  ...pictureActions,
  ...registrationActions,
  ...pushActions,
  ...sessionActions,
  ...settingsActions,
  ...sketchActions,
  ...uploadActions,
  ...sportActions,
  ...userAttributeActions,
  ...viewerActions,
};

/** Every method of the live connection. */
export const liveMethods: LiveMethods = {
  ...uploadMethods,
  ...userActionMethods,
};
