/** A file's name and nothing behind it but a number that renews it. */
const PICTURE_FILE = /\.(?:png|jpe?g|gif|webp|svg)(?:\?\d*)?$/i;
/** An address with a session part, or with more than its dots show, could ask a server to act. */
const SUSPICIOUS = /;|%(?:3b|3f|2f|5c|00)|\.(?:do|jsp)\b/i;

/**
 * The whole address of a picture file on one of the given hosts, which are ours; absent for every
 * other. What loads by itself must never reach an action, nor tell a stranger who is looking. An
 * address without a host lies on the first.
 */
export function pictureFile(address: string, hosts: readonly string[]): string | undefined {
  if (!isOwnAddress(address, hosts)) return undefined;
  const { href, pathname, search } = new URL(address, hosts[0]);
  const path = pathname + search;
  return PICTURE_FILE.test(path) && !SUSPICIOUS.test(path) ? href : undefined;
}

function isOwnAddress(address: string, hosts: readonly string[]): boolean {
  if (!URL.canParse(address, hosts[0])) return false;
  const { origin } = new URL(address, hosts[0]);
  return hosts.some((host) => new URL(host).origin === origin);
}

/** Something on the web that is none of ours. */
export function isForeignPage(address: string, hosts: readonly string[]): boolean {
  if (!URL.canParse(address, hosts[0]) || isOwnAddress(address, hosts)) return false;
  return /^https?:$/.test(new URL(address, hosts[0]).protocol);
}

/** What our servers do when they are asked, whoever asks. */
const ACTION = /\.do\b|\/servlet\//i;
/** Links that people hand on open a plan or a drawing in this way. */
const OPENS_SHARED = /\/O[PC][SB]\.do$/;

/** Whether opening the address makes one of our servers do something, such as deleting a plan. */
export function isAction(address: string, hosts: readonly string[]): boolean {
  if (!isOwnAddress(address, hosts)) return false;
  const { pathname } = new URL(address, hosts[0]);
  const path = pathname.replace(/%([2-7][0-9a-f])/gi, (_, code) =>
    String.fromCharCode(parseInt(code, 16)),
  );
  return ACTION.test(path) && !OPENS_SHARED.test(path);
}
