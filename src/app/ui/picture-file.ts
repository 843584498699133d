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
  if (!URL.canParse(address, hosts[0])) return undefined;
  const { href, origin, pathname, search } = new URL(address, hosts[0]);
  const isOurs = hosts.some((host) => new URL(host).origin === origin);
  const path = pathname + search;
  return isOurs && PICTURE_FILE.test(path) && !SUSPICIOUS.test(path) ? href : undefined;
}
