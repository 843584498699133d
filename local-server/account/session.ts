import { openText, openJson, text, type Actions, type ActionRequest, Reply } from '../action.ts';
import { type Account, findAccount, isOpenToAll } from '../samples/accounts.ts';
import { openSession, personIn, signOut, userRecord } from '../sessions.ts';

/** The main server answers a failed login with an HTML page, also when JSON was requested. */
const REFUSED = '<html><body>userLoginFailed.jsp</body></html>';

function logIn(request: ActionRequest): unknown {
  const account = findAccount(request.store, request.fields.get('userName') ?? '');
  // Accounts made through a social network have an empty password, which must not open them.
  const isRight = !!account?.password && account.password === request.fields.get('password');
  if (!isRight || (!request.isFromThisMachine && isOpenToAll(account))) {
    return new Reply(REFUSED, 200, { 'content-type': 'text/html' });
  }
  const session = openSession(request.store, account);
  const person = personIn(request.store, session);
  return new Reply(userRecord(person, account, session.id), 200, {
    'set-cookie': `JSESSIONID=${session.id}; Path=/; HttpOnly; SameSite=Lax`,
  });
}

/** Remembers the sport that the user looked at last; the app starts with it next time. */
export function noteSport(account: Account | undefined, sportCodeId: number | undefined): void {
  if (!account?.sports.some((sport) => sport.sportCodeId === sportCodeId)) return;
  account.user['lastSportId'] = sportCodeId;
}

export const sessionActions: Actions = {
  'Login.do': openJson(logIn),
  'drills/iphone/app2010/properties.jsp': openText(({ account, person, sessionId }) =>
    account && sessionId ? JSON.stringify(userRecord(person, account, sessionId)) : 'no role',
  ),
  'drills/LogoutAction.do': openText((request) => {
    signOut(request, request.sessionId);
    return new Reply('Goodbye', 200, { 'set-cookie': 'JSESSIONID=; Path=/; Max-Age=0' });
  }),
  'ltad/GoTo/KeepAlive.do': text(({ fields }) => `alive ${fields.get('alive')}`),
};
