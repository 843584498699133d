import {
  json,
  jsonField,
  LOGIN_PAGE,
  numberField,
  openText,
  type SignedInRequest,
  text,
  type Actions,
} from '../action.ts';
import { hasOpenedByLink } from '../plans/published-links.ts';
import { dropHiddenItems } from './hidden-items.ts';
import { asOpened } from './opened-plan.ts';
import {
  isOtherPupils,
  isPlan,
  planById,
  type PlanRecord,
  plans,
  savePlan,
  seenPlan,
} from './plan-store.ts';
import type { PupilProfile } from '../samples/accounts.ts';
import { findSession, pupilOf } from '../sessions.ts';

const REFUSED = 'planner error';

/** Pupils of a shared school account have clipboards of their own. */
function pupilAt({ account, store, sessionId }: SignedInRequest): PupilProfile | undefined {
  return pupilOf(account, findSession(store, sessionId));
}

function setClipboard(request: SignedInRequest, id: number): void {
  const pupil = pupilAt(request);
  if (pupil) pupil.clipboardId = id;
  else request.account.user['clipboardId'] = String(id);
}

export const plannerActions: Actions = {
  'drills/Planner/Open.do': openText(({ account, ...request }) => {
    const { store } = request;
    const opened = planById(store, numberField(request, 'seId'));
    // Who opened a published plan by its link may print it, signed in or not.
    if (opened && hasOpenedByLink(request, opened))
      return JSON.stringify(asOpened(store, opened, account));
    if (!account) return LOGIN_PAGE;
    const plan = seenPlan({ ...request, account });
    return plan ? JSON.stringify(asOpened(store, plan, account)) : REFUSED;
  }),
  'drills/Planner/Save.do': text((request) => {
    const { account, store, fields } = request;
    const sent = jsonField<PlanRecord>(request, 'planner');
    if (sent) dropHiddenItems(request, sent);
    const plan = sent && savePlan(request, sent);
    if (!plan) return REFUSED;
    if (fields.get('userClipboard') === 'true') setClipboard(request, plan.sessionEntityId);
    return JSON.stringify(asOpened(store, plan, account));
  }),
  'drills/ClearClipboard.do': json((request) => {
    const { account, store } = request;
    const id = pupilAt(request)?.clipboardId ?? account.user['clipboardId'];
    const plan = planById(store, Number(id));
    // What holds something stays as a plan in the personal folder.
    if (plan && !isPlan(plan) && !plan.sessionPractices?.length) {
      plans(store).splice(plans(store).indexOf(plan), 1);
    }
    setClipboard(request, 0);
    return { cleared: true };
  }),
  // Nothing here keeps copies of the pictures.
  'adminapp/CloudFront/InvalidateCloudFrontObject.do': text(({ account }) =>
    account.user['adminAccess'] ? 'invalidated' : '',
  ),
  'drills/RecordSessionView.do': openText(({ fields, store }) => {
    const plan = planById(store, Number(fields.get('seId')));
    if (plan) plan.views = (plan.views ?? 0) + 1;
    return 'recorded';
  }),
  'drills/SportsPlans.do': text((request) => {
    const { account, store } = request;
    const own = plans(store)
      .filter((plan) => plan.ownerId === account.user.userAccountId)
      .filter((plan) => !isOtherPupils(request, plan))
      .filter((plan) => String(plan.sessionEntityId) !== String(account.user['clipboardId']))
      .sort((a, b) => b.modifiedMillis - a.modifiedMillis)
      .map(({ sections: _sections, sessionPractices: _entries, ...summary }) => ({
        ...summary,
        id: summary.sessionEntityId,
      }));
    return JSON.stringify(own);
  }),
};
