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
  /** When the browser last got the cookie; epoch ms. */
  renewed?: number;
}

const DAY = 86_400_000;
const SIXTY_DAYS = 60 * 86_400;

/** The main server answers a failed login with an HTML page, also when JSON was requested. */
const REFUSED = '<html><body>userLoginFailed.jsp</body></html>';

/** Opens a session; `wish` is "true" if the user wants to be remembered. */
export function beginSession(store: Store, account: Account, wish: string | null): KeptSession {
  return Object.assign(openSession(store, account), { isRemembered: wish === 'true' });
}

/** Returns the header that gives the session to the browser. */
export function sessionCookie(session: KeptSession): Record<string, string> {
  session.renewed = Date.now();
  const life = session.isRemembered ? `; Max-Age=${SIXTY_DAYS}` : '';
  return { 'set-cookie': `JSESSIONID=${session.id}; Path=/; HttpOnly; SameSite=Lax${life}` };
}

/**
 * Whether to renew a remembered user's cookie, so that whoever comes regularly is never signed out.
 * Once a day is enough: a late reply would replace the cookie of the next user. A session that the
 * browser has only from an address may be somebody else's.
 */
const isDue = ({ id, isRemembered, renewed = 0 }: KeptSession, cookie = ''): boolean =>
  !!isRemembered && cookie.includes(id) && Date.now() - renewed > DAY;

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
  'drills/iphone/app2010/properties.jsp': openText((request) => {
    const { account, cookie, person, sessionId, store } = request;
    const session = findSession(store, sessionId);
    if (!account || !session) return 'no role';
    const record = JSON.stringify(userRecord(person, account, session.id));
    return new Reply(record, 200, isDue(session, cookie) ? sessionCookie(session) : {});
  }),
  'drills/LogoutAction.do': openText((request) => {
    signOut(request, request.sessionId);
    return new Reply('Goodbye', 200, { 'set-cookie': 'JSESSIONID=; Path=/; Max-Age=0' });
  }),
  'ltad/GoTo/KeepAlive.do': text(({ fields }) => `alive ${fields.get('alive')}`),
};
