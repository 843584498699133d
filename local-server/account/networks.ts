import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import {
  jsonField,
  openJson,
  openText,
  Reply,
  type ActionRequest,
  type Actions,
} from '../action.ts';
import { accounts, type Account } from '../samples/accounts.ts';
import { collection } from '../store.ts';
import { accountOf, addAccount, isShort } from './registration.ts';
import { sampleIdentities, type Network } from './sample-identities.ts';
import { beginSession, sessionCookie } from './session.ts';

interface Identity {
  networkName: string;
  networkId: string | number;
}

/** The tokens that the networks gave out, and the sample person whom each belongs to. */
const tokens = collection<{ token: string; network: string; id: string }>(
  'networkTokens',
  () => [],
);

function choose(request: ActionRequest): Reply {
  const { fields, store, pathParams } = request;
  const [network, id] = [pathParams[0], fields.get('id') ?? ''];
  const people = Object.hasOwn(sampleIdentities, network) && sampleIdentities[network as Network];
  if (!people || !people.some((person) => person.id === id)) return new Reply('', 404);
  const token = randomUUID();
  tokens(store).push({ token, network, id });
  return new Reply(token);
}

/** Returns the identity in a request if its token proves it. The id alone is no secret. */
function identityIn(request: ActionRequest): Identity | undefined {
  const fbId = request.fields.get('fbId');
  const sent = fbId
    ? { networkName: 'facebook', networkId: fbId }
    : jsonField<Identity>(request, 'socialJson');
  // Apple's tokens have three parts, and the last one is the signature.
  const token = request.fields.get('token')?.split('.').pop();
  const isProven = tokens(request.store).some(
    (one) =>
      one.token === token && one.network === sent?.networkName && one.id === String(sent.networkId),
  );
  return isProven ? sent : undefined;
}

/** The e-mail address that the network has confirmed; the one in the request isn't trusted. */
const addressOf = ({ networkName, networkId }: Identity) =>
  sampleIdentities[networkName as Network].find(({ id }) => id === String(networkId))?.email;

function accountOfIdentity({ store }: ActionRequest, wanted: Identity): Account | undefined {
  return accounts(store).find(({ socialLogins }) =>
    socialLogins.some(
      ({ networkName, networkId }) =>
        networkName === wanted.networkName && networkId === String(wanted.networkId),
    ),
  );
}

function refused(errorReason: string): string {
  return JSON.stringify({ errorReason });
}

function signIn({ fields, store }: ActionRequest, account: Account): Reply {
  const session = beginSession(store, account, fields.get('rememberMe'));
  return new Reply('loggedInHomeSports2010 loginSuccess', 200, sessionCookie(session));
}

function setUp(request: ActionRequest): unknown {
  const identity = identityIn(request);
  const account = identity && accountOfIdentity(request, identity);
  return account ? signIn(request, account) : refused('Account not found please register');
}

function register(request: ActionRequest): unknown {
  const identity = identityIn(request);
  if (!identity) return refused('The identity is missing');
  if (accountOfIdentity(request, identity)) return refused('Already registered please login');
  const { fields, store } = request;
  const email = (addressOf(identity) ?? fields.get('email') ?? '').trim().toLowerCase();
  const owner = accountOf(store, email);
  if (owner) {
    return refused(
      owner.socialLogins.length
        ? 'Email registered to different social account'
        : 'Not social login with password and email',
    );
  }
  const names = [fields.get('firstName') ?? '', fields.get('lastName') ?? ''];
  if (![email, ...names].every(isShort)) return refused('The name is too long');
  const { networkName, networkId } = identity;
  const userName = email || `${networkName}-${networkId}`;
  const account = addAccount(store, {
    userName,
    password: '',
    name: [names[0] || userName.split('@')[0], names[1]],
    more: { socialLogins: [{ networkName, networkId: String(networkId) }] },
  });
  return signIn(request, account);
}

/**
 * Links an identity to the account with the same e-mail address, unless that account already has a
 * login of the same network.
 */
function connect(request: ActionRequest): unknown {
  const identity = identityIn(request);
  const account = identity && accountOf(request.store, addressOf(identity) ?? '');
  const isNamed = accountOf(request.store, request.fields.get('userName') ?? '') === account;
  if (!account || !isNamed) return refused('Account not found please register');
  const { networkName, networkId } = identity;
  if (account.socialLogins.some((login) => login.networkName === networkName)) {
    return refused('Email registered to different social account');
  }
  account.socialLogins.push({ networkName, networkId: String(networkId) });
  if (networkName !== 'facebook') return 'Account linked';
  account.user['facebookUserId'] = Number(networkId);
  return signIn(request, account);
}

const escape = (text: string) =>
  text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/** Returns the page on which a network asks the user to choose a person. */
function chooser(network: Network): string {
  const people = sampleIdentities[network].map(
    (person) =>
      `<button value="${escape(JSON.stringify(person))}"><b>${escape(person.firstName)} ${escape(person.lastName)}</b>
<br>${escape(person.about)}</button>`,
  );
  const name = network[0].toUpperCase() + network.slice(1);
  return `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Sample people at ${name}</title>
<link rel="stylesheet" href="/local/desk.css">
<script src="/networks/chooser.js"></script>
<h1>Sign in with ${name}</h1>
<p>Sample people of the local server; the real network asks here in production.</p>
${people.map((person) => `<p>${person}</p>`).join('\n')}
</html>`;
}

const script = (name: string) =>
  openText(() => {
    const body = readFileSync(new URL(`./networks/${name}`, import.meta.url));
    return new Reply(body, 200, { 'content-type': 'text/javascript; charset=utf-8' });
  });

/**
 * The main server's actions for signing in with a social network, and stand-ins for the networks.
 */
export const networkActions: Actions = {
  'drills/FBConnect/SetupRegistration.do': openText(setUp),
  'drills/FBConnect/Register.do': openText(register),
  'drills/FBConnect/ConnectUser.do': openText(connect),

  'networks/sign-in.js': script('sign-in.js'),
  'networks/chooser.js': script('chooser.js'),
  'networks/google/profile': openJson(({ authorization, store }) => {
    const proof = tokens(store).find(({ token }) => authorization === `Bearer ${token}`);
    const person = sampleIdentities.google.find(({ id }) => id === proof?.id);
    if (!person) return new Reply('', 401);
    const { id, email, firstName, lastName } = person;
    return { sub: id, email, given_name: firstName, family_name: lastName };
  }),
  'networks/*/choose': openText(choose),
  'networks/*': openText(({ pathParams: [network] }) =>
    Object.hasOwn(sampleIdentities, network)
      ? new Reply(chooser(network as Network), 200, { 'content-type': 'text/html; charset=utf-8' })
      : new Reply('', 404),
  ),
};
