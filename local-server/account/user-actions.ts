import { json, jsonField, type Actions } from '../action.ts';
import type { LiveMethods } from '../live.ts';
import type { UserAttribute } from '../samples/accounts.ts';

/** Counts named events of a user; called over the live connection. */
export const userActionMethods: LiveMethods = {
  getUserActions: ({ account }) => ({ responseData: { userActionMap: account.actions } }),
  recordAction: ({ account, data }) => {
    const name = data.category ?? '';
    const count = account.actions[name]?.action.count ?? 0;
    account.actions[name] = { action: { count: count + 1 }, latestDate: Date.now() };
    if (/^(android|iphone)AppLogin$/.test(name)) account.notificationSummary[name] = true;
    return { responseData: { userAction: account.actions[name] } };
  },
};

/** Stores named values of a user; called over HTTP. */
export const userAttributeActions: Actions = {
  'drills/User/GetAttributes.do': json(({ account }) => ({ attributes: account.attributes })),
  'drills/User/SetAttribute.do': json((request) => {
    const sent = jsonField<UserAttribute>(request, 'attribute');
    if (!sent?.name) return null;
    const { attributes, user } = request.account;
    const now = Date.now();
    const known = attributes.find(({ attributeId: id, name }) =>
      sent.attributeId > 0 ? id === sent.attributeId : name === sent.name,
    );
    if (known) return { attribute: Object.assign(known, { value: sent.value, edited: now }) };
    // The id belongs to another user or doesn't exist.
    if (sent.attributeId > 0) return null;
    const attributeId = user.userAccountId * 100 + attributes.length;
    const { userAccountId } = user;
    const attribute = { ...sent, attributeId, userAccountId, created: now, edited: now };
    attributes.push(attribute);
    return { attribute };
  }),
};
