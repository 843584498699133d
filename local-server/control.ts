import { beginSession, sessionCookie } from './account/session.ts';
import type { ActionRequest } from './action.ts';
import { Reply } from './action.ts';
import { controlPage } from './control-page.ts';
import type { Mail } from './core/mail.ts';
import { announcements } from './notifications/notifications.ts';
import { planViews } from './plans/plan-views.ts';
import { accounts, findAccount } from './samples/accounts.ts';
import { sessions } from './sessions.ts';
import { drop } from './store.ts';

/** A failure that was ordered for the next calls of an action. */
export interface SimulatedFailure {
  action: string;
  /** The action is carried out, but its reply is replaced by `body` or an empty text. */
  isDone?: boolean;
  status?: number;
  statusText?: string;
  body?: string;
  delayMs?: number;
  times?: number;
}

interface SessionOrder {
  user: string;
  do: string;
  /** Code with which the socket is closed; without one, the connection is cut. */
  code?: number;
}

/** Makes a stored value of a user look older. */
interface AttributeOrder {
  user: string;
  name: string;
  daysAgo: number;
}

export interface LoggedRequest {
  method: string;
  /** With passwords and tokens masked. */
  address: string;
  body: string;
  signedIn: boolean;
  status?: number;
}

const SECRET = /((?:password|phrase|token|userHash|(?<![^?&\s])(?:ui|e|p|p1|p2|pw|pw2))=)[^&\s]*/gi;
const SECRET_MEMBER = /("(?:password|phrase|token|userHash|uniqueIdentifier)"\s*:\s*)"[^"]*"/gi;

/** Returns an address or body with its passwords and tokens masked, for the log. */
export function withoutSecrets(text: string): string {
  return text
    .replace(SECRET, '$1***')
    .replace(SECRET_MEMBER, '$1"***"')
    .replace(/;jsessionid=[^?]*/, ';jsessionid=***');
}

/**
 * Sets how often and how long ago a user did something. The app chooses its hints and questions by
 * this.
 */
interface UserEventOrder {
  user: string;
  name: string;
  /** 0 removes the event. */
  count?: number;
  daysAgo?: number;
}

const DAY = 86_400_000;

function setUserEvent(
  { store }: ActionRequest,
  { user, name, count = 1, daysAgo = 0 }: UserEventOrder,
) {
  const account = findAccount(store, user ?? '');
  if (!account || !name) return new Reply('There is no such account, or no name.', 404);
  const latestDate = Date.now() - daysAgo * DAY;
  if (count) account.actions[name] = { action: { count }, latestDate };
  else delete account.actions[name];
  return 'noted';
}

interface ViewOrder {
  user: string;
  plan: number;
  daysAgo?: number;
}

/** Records that a user opened a plan. The app asks for a rating from the next day on. */
function noteView({ store }: ActionRequest, { user, plan, daysAgo = 1 }: ViewOrder) {
  const userAccountId = findAccount(store, user ?? '')?.user.userAccountId;
  if (!userAccountId) return new Reply('There is no such account.', 404);
  const at = Date.now() - daysAgo * DAY;
  planViews(store).push({ sessionEntityId: plan, viewMode: 'screen', userAccountId, at });
  return 'noted';
}

/** The control desk at "/local/", where tests and developers change the server's behaviour. */
export class ControlDesk {
  readonly requests: LoggedRequest[] = [];
  private failures: SimulatedFailure[] = [];

  /** Returns the failure that was ordered for an action and uses it up by one call. */
  takeFailure(path: string): SimulatedFailure | undefined {
    const index = this.failures.findIndex((failure) => failure.action === path);
    if (index < 0) return undefined;
    const failure = this.failures[index];
    failure.times = (failure.times ?? 1) - 1;
    if (failure.times <= 0) this.failures.splice(index, 1);
    return failure;
  }

  log(request: LoggedRequest): void {
    this.requests.push(request);
    if (this.requests.length > 2000) this.requests.splice(0, 1000);
  }

  /** Answers a request below "local/". `mails` are all e-mails sent so far. */
  answer(request: ActionRequest, mails: Mail[]): unknown {
    const asked = `${request.method} ${request.path.replace(/^local\/?/, '')}`;
    const order = request.body ? JSON.parse(request.body) : {};
    switch (asked) {
      case 'GET ':
        return new Reply(controlPage(accounts(request.store), mails), 200, {
          'content-type': 'text/html',
        });
      case 'GET requests':
        return this.requests;
      case 'GET outbox':
        return mails;
      case 'GET calls':
        return request.live.calls;
      case 'POST reset':
        request.store.reset();
        this.failures = [];
        this.requests.length = 0;
        request.live.failure = {};
        request.live.calls.length = 0;
        return 'reset';
      case 'POST next':
        this.failures.push({ ...order, action: order.action.replace(/^\/+/, '') });
        return 'ordered';
      case 'POST announce':
        announcements(request.store)[0] = order;
        return 'announced';
      case 'POST live':
        request.live.failure = order;
        return 'ordered';
      case 'POST deed':
        return setUserEvent(request, order);
      case 'POST viewed':
        return noteView(request, order);
      case 'POST session':
        return this.changeSession(request, order);
      case 'POST attribute':
        return ageAttribute(request, order);
    }
    return new Reply('There is no such switch.', 404);
  }

  private changeSession(request: ActionRequest, order: SessionOrder): unknown {
    const account = findAccount(request.store, order.user ?? '');
    if (!account) return new Reply('There is no such account.', 404);
    const id = account.user.userAccountId;
    switch (order.do) {
      case 'open': {
        const session = beginSession(request.store, account, 'true');
        const body = { kvJSession: session.id, userAccountId: id };
        return new Reply(body, 200, sessionCookie(session));
      }
      case 'drop':
        drop(sessions(request.store), ({ userAccountId }) => userAccountId === id);
        return 'dropped';
      case 'socket':
        request.live.drop(id, order.code);
        return 'dropped';
      case 'closer':
        request.live.sendCloser(id);
        return 'sent';
    }
    return new Reply('"do" is one of open, drop, socket and closer.', 400);
  }
}

function ageAttribute(request: ActionRequest, { daysAgo, name, user }: AttributeOrder): unknown {
  const attributes = findAccount(request.store, user)?.attributes;
  const attribute = attributes?.find((each) => each.name === name);
  if (!attribute) return new Reply('There is no such value.', 404);
  attribute.edited = Date.now() - daysAgo * 86_400_000;
  return 'changed';
}
