import { json, jsonField, type Actions } from '../action.ts';

export const pushActions: Actions = {
  /** Remembers where the phone of the signed-in person gets its notifications. */
  'drills/App/RegisterToken.do': json((request) => {
    const { account, fields } = request;
    const deviceUuid = jsonField<{ uuid?: string }>(request, 'deviceJson')?.uuid;
    const token = fields.get('token');
    const isOwn = Number(fields.get('uaId')) === account.user.userAccountId;
    if (!isOwn || !deviceUuid || !token) return null;
    const others = account.pushTokens.filter((known) => known.deviceUuid !== deviceUuid);
    account.pushTokens = [...others, { deviceUuid, token }];
    return { registered: true };
  }),
};
