import { json, jsonField, type Actions } from '../action.ts';
import { accounts } from '../samples/accounts.ts';

export const pushActions: Actions = {
  /** Remembers where the phone of the signed-in person gets its notifications. */
  'drills/App/RegisterToken.do': json((request) => {
    const { account, fields, store } = request;
    const deviceUuid = jsonField(request, 'deviceJson')?.uuid;
    const token = fields.get('token');
    const isOwn = Number(fields.get('uaId')) === account.user.userAccountId;
    if (!isOwn || !deviceUuid || !token) return null;
    // Whoever had the phone before hears nothing more on it.
    const isOther = (known: { deviceUuid: string; token: string }) =>
      known.deviceUuid !== deviceUuid && known.token !== token;
    for (const one of accounts(store)) one.pushTokens = one.pushTokens.filter(isOther);
    account.pushTokens.push({ deviceUuid, token });
    return { registered: true };
  }),
};
