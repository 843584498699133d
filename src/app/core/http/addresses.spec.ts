import { expect, it } from 'vitest';
import {
  bringsUser,
  cacheKey,
  insertSession,
  changesData,
  isServerAction,
  sessionPart,
  stampAddress,
  USER_PAGE,
  withoutSecrets,
} from './addresses';

const host = 'https://main.test';

it.each([
  ['drills/x.do', 'a=1', `${host}/drills/x.do?a=1&ttl=60&dt=5`],
  ['drills/x.do', '', `${host}/drills/x.do?&ttl=60&dt=5`],
  ['/drills/x.do', 'a=1', `${host}//drills/x.do?a=1&ttl=60&dt=5`],
  ['drills/x.do', '?a=1', `${host}/drills/x.do?a=1&ttl=60&dt=5`],
])(
  'adds to the path %s the query "%s", the time to live and the current time',
  (path, params, address) => {
    expect(stampAddress(`${host}/${path}`, params, 60, 5)).toBe(address);
  },
);

it.each([
  ['/x.do?a=1', '/x.do;jsessionid=AB?a=1'],
  ['/x.do', '/x.do;jsessionid=AB?'],
  ['/x.jsp?f=/y.html?dec=none&ttl=1', '/x.jsp;jsessionid=AB?f=/y.html'],
])('adds the session id to %s', (address, withSession) => {
  expect(insertSession(address, sessionPart('AB'))).toBe(withSession);
});

const user = `${host}/${USER_PAGE}`;

it.each([
  [`${user};jsessionid=AB?t=12&dec=none`, true],
  [`${host}//Login.do?userName=a&forwardPage=%2F${USER_PAGE}%3Ft%3D12&dec=none`, true],
  [`${host}/Login.do?userName=a&dec=none`, false],
  [`${host}/drills/Search.do?q=properties.jsp`, false],
])('tells whether the reply from %s describes the user: %s', (address, brings) => {
  expect(bringsUser(address)).toBe(brings);
});

it.each([
  [`${user}?t=12&dec=none&ttl=0&dt=13`, `${user}?dec=none`],
  [`${user};jsessionid=AB?t=12&dec=none&ttl=0&dt=13`, `${user}?dec=none`],
  [`${host}//drills/a.jsp?d=5&data=5&dec=none`, `${host}/drills/a.jsp?data=5&dec=none`],
  [`${host}/drills/a.jsp?ttl=5&dt=6`, `${host}/drills/a.jsp?`],
  [`${host}/drills/a.jsp;jsessionid=AB`, `${host}/drills/a.jsp`],
])('uses one cache key for all forms of %s', (address, key) => {
  expect(cacheKey(address)).toBe(key);
});

it.each([
  [
    '/Login.do?userName=a@b&password=s3c%26ret&dec=none',
    '/Login.do?userName=a@b&password=***&dec=none',
  ],
  ['/ResetPassword.do?ui=abc&e=def&dec=none', '/ResetPassword.do?ui=***&e=***&dec=none'],
  ['/kv/logged-out/reset?a=abc&b=def', '/kv/logged-out/reset?***'],
  ['Failure for /x.do;jsessionid=AB?a=1: 500', 'Failure for /x.do;jsessionid=***?a=1: 500'],
  ['{"userName":"a","password":"b c"}', '{"userName":"a","password":"***"}'],
  ['/drills/Open.do?type=1&name=page', '/drills/Open.do?type=1&name=page'],
])('hides the secrets in %s', (text, blanked) => {
  expect(withoutSecrets(text)).toBe(blanked);
});

it.each([
  ['/drills/Planner/Save.do', true],
  ['/drills/AddComment.do;jsessionid=AB?a=1', true],
  ['/drills/Trending/AddContent.do?a=/drills/FindDrill.do', true],
  ['/drills/PublishSession.do', true],
  ['/drills/UserProfile/Create.do', true],
  ['/drills/FindDrill.do?action=Save.do', false],
  ['/drills/TrendingContent.do', false],
  ['/drills/JSON/Session.do', false],
  ['/drills/User.do', false],
  ['/Login.do', false],
  [`/${USER_PAGE}`, false],
])('tells whether %s changes anything: %s', (address, changes) => {
  expect(changesData(host + address)).toBe(changes);
});

it.each([
  [`/${USER_PAGE}?dec=none`, true],
  ['/Login.do;jsessionid=AB?a=1', true],
  ['https://www.dorset.org/photo.png', false],
  ['/drills/list.html?next=/Login.do', false],
])('tells whether %s is an action of the server: %s', (address, expected) => {
  expect(isServerAction(address)).toBe(expected);
});
