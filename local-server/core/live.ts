import { openText, type Actions } from '../action.ts';

/** Accepts live calls by HTTP when they are too long for the WebSocket. */
export const liveActions: Actions = {
  'corvane/Websocket/Ajax.do': openText(({ fields, live, sessionId }) =>
    live.receive(fields.get('requestData') ?? '', sessionId) ? 'success' : 'error',
  ),
};
