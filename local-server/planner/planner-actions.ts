/*
 * Answers the app's requests to open, save and list plans and to clear the clipboard, which is
 * itself a stored plan whose id the account or pupil keeps. Opening, saving and clearing work on
 * one plan, and the first two return it through asOpened, so the app gets the same form after
 * saving as after opening.
 */
import {
  json,
  jsonField,
  LOGIN_PAGE,
  numberField,
  openText,
  text,
  type Actions,
} from '../action.ts';
import { isStaff, owns } from '../person.ts';
import { clipboardsOf, ownClipboard, setClipboard } from './clipboards.ts';
import { asOpened } from './opened-plan.ts';
import type { PlanRecord } from './plan-record.ts';
import { isPlan, plans, planSummary, removePlan } from './plan-store.ts';
import { hasOpened, planFor } from './rights.ts';
import { savePlan } from './save-plan.ts';

const REFUSED = 'planner error';

export const plannerActions: Actions = {
  'drills/Planner/Open.do': openText((request) => {
    const { person } = request;
    // Without a plan, signed-in users get the refusal text, but guests get the login page.
    const plan = planFor(person, numberField(request, 'seId'));
    // Guests may print a published plan that they have opened by its link.
    if (!person.account && !(plan && hasOpened(person, plan))) return LOGIN_PAGE;
    return plan ? JSON.stringify(asOpened(person, plan)) : REFUSED;
  }),
  'drills/Planner/Save.do': text((request) => {
    const { fields, person } = request;
    const sent = jsonField<PlanRecord>(request, 'planner');
    const plan = sent && savePlan(person, sent);
    if (!plan) return REFUSED;
    // Uses the id of the saved plan rather than the one that was sent.
    if (fields.get('userClipboard') === 'true') setClipboard(person, plan.sessionEntityId);
    return JSON.stringify(asOpened(person, plan));
  }),
  'drills/ClearClipboard.do': json(({ person, store }) => {
    const plan = planFor(person, ownClipboard(person));
    // A clipboard with drills stays in the personal folder as a plan.
    if (plan && !isPlan(plan) && !plan.sessionPractices?.length) removePlan(store, plan);
    // Runs even if the plan stays, so that the next clipboard starts empty.
    setClipboard(person, 0);
    return { cleared: true };
  }),
  // This server has no cache for pictures.
  'adminapp/CloudFront/InvalidateCloudFrontObject.do': text(({ person }) =>
    isStaff(person) ? 'invalidated' : '',
  ),
  'drills/SportsPlans.do': text(({ person, store }) => {
    const clipboards = clipboardsOf(person);
    // The first filter makes a new array, so sorting doesn't reorder the stored plans.
    const own = plans(store)
      .filter(({ ownerId, userProfileId }) => owns(person, ownerId, userProfileId))
      .filter((plan) => !clipboards.includes(plan.sessionEntityId))
      .sort((a, b) => b.modifiedMillis - a.modifiedMillis)
      .map((plan) => ({ ...planSummary(plan), id: plan.sessionEntityId }));
    return JSON.stringify(own);
  }),
};
