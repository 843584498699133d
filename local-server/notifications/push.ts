import { json, jsonField, type Actions } from '../action.ts';
import { accounts } from '../samples/accounts.ts';

export const pushActions: Actions = {
  /** Stores the token for push notifications to the user's phone. */
  'drills/App/RegisterToken.do': json((request) => {
    const { account, fields, store } = request;
    const deviceUuid = jsonField(request, 'deviceJson')?.uuid;
    const token = fields.get('token');
    const isOwn = Number(fields.get('uaId')) === account.user.userAccountId;
    if (!isOwn || !deviceUuid || !token) return null;
    // Remove this phone's old push tokens from all accounts.
    const isOther = (known: { deviceUuid: string; token: string }) =>
      known.deviceUuid !== deviceUuid && known.token !== token;
    for (const one of accounts(store)) one.pushTokens = one.pushTokens.filter(isOther);
    account.pushTokens.push({ deviceUuid, token });
    return { registered: true };
  }),
};
