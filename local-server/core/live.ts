import { openText, type Actions } from '../action.ts';

/** The other road into the live connection, for calls too long for a socket. */
export const liveActions: Actions = {
  'corvane/Websocket/Ajax.do': openText(({ fields, live, sessionId }) =>
    live.receive(fields.get('requestData') ?? '', sessionId) ? 'success' : 'error',
  ),
};
