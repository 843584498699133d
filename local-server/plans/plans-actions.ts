import { noteSport } from '../account/session.ts';
import {
  type ActionRequest,
  type Actions,
  json,
  numberField,
  openJson,
  openText,
  Reply,
  type SignedInRequest,
  text,
} from '../action.ts';
import { sports } from '../core/sports.ts';
import { pupilIdOf } from '../person.ts';
import { planById } from '../planner/plan-store.ts';
import { readPlan } from '../planner/read-plan.ts';
import { planRatingActions } from './plan-ratings.ts';
import { planThreadActions } from './plan-threads.ts';
import { planViews, unratedPlans } from './plan-views.ts';
import { publishedLinkActions } from './published-links.ts';
import { publishedOf, weekOf } from './published-plans.ts';

/**
 * Returns a plan to the app. Without `jsonOpen`, somebody has followed a link in an e-mail and is
 * redirected to the app.
 */
function editSession(request: ActionRequest & Partial<SignedInRequest>): unknown {
  const { account, fields, store } = request;
  if (fields.get('jsonOpen') === 'true') {
    return account ? readPlan({ ...request, account }) : new Reply('', 666);
  }
  const id = numberField(request, 'seId');
  const code = planById(store, id)?.['sportCodeId'];
  const sport = sports(store).find(({ SportCodeId }) => SportCodeId === code);
  // Without a sport, the app keeps the current one.
  const name = encodeURIComponent(sport?.PracticeSportName ?? 'x');
  return new Reply('', 302, { location: `/app/home#sessions/${name}/x/${id}` });
}

export const publishedPlanActions: Actions = {
  'drills/RecordSessionView.do': openText((request) => {
    const sessionEntityId = numberField(request, 'seId');
    const viewMode = request.fields.get('vm') ?? '';
    if (!planById(request.store, sessionEntityId)) return 'error';
    const { account, person, store } = request;
    planViews(store).push({
      sessionEntityId,
      viewMode,
      userAccountId: account?.user.userAccountId,
      userProfileId: pupilIdOf(person),
      at: Date.now(),
    });
    return 'success';
  }),
  'drills/FindSessionsToRate.do': json(({ person }) => unratedPlans(person)),
  ...planRatingActions,
  ...publishedLinkActions,
  ...planThreadActions,
  'drills/iphone/app2010/buildFoldersSports2020.jsp': text(({ fields, store }) => {
    const sports = new Set((fields.get('sportIds') ?? '').split(',').map(Number).filter(Boolean));
    return JSON.stringify([...sports].map((sport) => weekOf(store, sport)));
  }),
  'drills/MyStuff/PurchasableSessionsAndFolders.do': text((request) => {
    const sport = numberField(request, 'scId');
    noteSport(request.account, sport);
    // The older website writes a JavaScript literal here, not JSON.
    return `{sessions: ${JSON.stringify(publishedOf(request.store, sport))}, folders: [],}`;
  }),
  'drills/EditSession.do': openJson(editSession),
  // Redirects the page of a plan to the app.
  'drills/*/sessionPlans/*': openText(
    ({ pathParams }) =>
      new Reply('', 302, { location: `/app/plans/${pathParams.join('/sessionPlans/')}` }),
  ),
};
