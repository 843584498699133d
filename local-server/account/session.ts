import { openText, openJson, text, type Actions, type ActionRequest, Reply } from '../action.ts';
import { type Account, findAccount, isOpenToAll } from '../samples/accounts.ts';
import {
  findSession,
  openSession,
  personIn,
  type Session,
  signOut,
  userRecord,
} from '../sessions.ts';
import type { Store } from '../store.ts';

interface KeptSession extends Session {
  /** Whether the session outlives the browser. */
  isRemembered?: boolean;
}

const SIXTY_DAYS = 60 * 86_400;

/** The main server answers a failed login with an HTML page, also when JSON was requested. */
const REFUSED = '<html><body>userLoginFailed.jsp</body></html>';

/** Opens a session; `wish` is "true" if the user wants to be remembered. */
export function beginSession(store: Store, account: Account, wish: string | null): KeptSession {
  return Object.assign(openSession(store, account), { isRemembered: wish === 'true' });
}

/** Returns the header that gives the session to the browser. */
export function sessionCookie({ id, isRemembered }: KeptSession): Record<string, string> {
  const life = isRemembered ? `; Max-Age=${SIXTY_DAYS}` : '';
  return { 'set-cookie': `JSESSIONID=${id}; Path=/; HttpOnly; SameSite=Lax${life}` };
}

function logIn(request: ActionRequest): unknown {
  const account = findAccount(request.store, request.fields.get('userName') ?? '');
  // Accounts made through a social network have an empty password, which must not open them.
  const isRight = !!account?.password && account.password === request.fields.get('password');
  if (!isRight || (!request.isFromThisMachine && isOpenToAll(account))) {
    return new Reply(REFUSED, 200, { 'content-type': 'text/html' });
  }
  const session = beginSession(request.store, account, request.fields.get('rememberMe'));
  const person = personIn(request.store, session);
  return new Reply(userRecord(person, account, session.id), 200, sessionCookie(session));
}

/** Remembers the sport that the user looked at last; the app starts with it next time. */
export function noteSport(account: Account | undefined, sportCodeId: number | undefined): void {
  if (!account?.sports.some((sport) => sport.sportCodeId === sportCodeId)) return;
  account.user['lastSportId'] = sportCodeId;
}

export const sessionActions: Actions = {
  'Login.do': openJson(logIn),
  'drills/iphone/app2010/properties.jsp': openText(({ account, person, sessionId, store }) => {
    const session = findSession(store, sessionId);
    if (!account || !session) return 'no role';
    const record = JSON.stringify(userRecord(person, account, session.id));
    // The cookie begins anew, so that whoever comes regularly is never signed out.
    return new Reply(record, 200, sessionCookie(session));
  }),
  'drills/LogoutAction.do': openText((request) => {
    signOut(request, request.sessionId);
    return new Reply('Goodbye', 200, { 'set-cookie': 'JSESSIONID=; Path=/; Max-Age=0' });
  }),
  'ltad/GoTo/KeepAlive.do': text(({ fields }) => `alive ${fields.get('alive')}`),
};
