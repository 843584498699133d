import { isNativeApp } from '../device/platform';

/*
 * Checks all addresses that are made from users' texts. Our servers act on plain GET requests with
 * the user's cookie, so a page must never load such an action by itself, nor a link open it.
 */

const PICTURE = 'png|jpe?g|gif|webp|avif|bmp|svg|heic';
const VIDEO_ENDINGS = 'mp4|m4v|mov|webm|ogv|m3u8|avi|mkv|3gp|mpe?g|wmv';

/** Endings of the files that may be loaded from our own hosts, by purpose. */
const ENDINGS = {
  media: new RegExp(`\\.(?:${PICTURE}|${VIDEO_ENDINGS})$`, 'i'),
  page: /\.(?:html|jsp)$/i,
};

/** An uploaded file, stored under the name that its owner gave it: "photo.jfif", "photo". */
const UPLOAD = /^\/+(?:thumbnail\/+)?upload\/users\/\d+\/\w+\/[\w.-]+$/;

/** Addresses at which our servers act, whoever sends the request. */
const ACTION = /\.do(?![\w .-])|\/servlet\//i;
const SCRIPT = /\.jsp(?![\w .-])/i;
/** A path segment with a hidden separator may lead elsewhere on the server. */
const HIDDEN = /[;\\/?\0]/;

/**
 * Actions that return a picture: the first also counts views, the others pass on pictures from
 * elsewhere.
 */
const GIVES_PICTURE =
  /^\/+(?:AddLogEvent\.do|drills\/i\/v5\/imageProxy\.jsp|corvane\/proxy\/imgProxy\.jsp)$/;
/** Actions that users may open: shared plans and drawings, and the staff's editor for drills. */
const OPENS_PAGE =
  /^\/+(?:kv\/)?(?:drills\/(?:O(?:PS|CB)|EditSession)|adminapp\/EditPractice)\.do$/;
/** Files on the phone, as its web view names them. */
const ON_PHONE = /^\/_capacitor_(?:file|content)_\//;

/** The deployment's own hosts. Addresses without a host belong to the first. */
let ownHosts: readonly string[] = [location.origin];

/** Sets the deployment's own hosts, once at the start. */
export function takeOwnHosts(hosts: readonly string[]): void {
  ownHosts = hosts;
}

function read(address: string, base = document.baseURI): URL | undefined {
  return URL.canParse(address, base) ? new URL(address, base) : undefined;
}

/** Compares only the host names, because cookies ignore the scheme and the port. */
function isOwn({ hostname }: URL, hosts = ownHosts): boolean {
  const name = hostname.replace(/\.$/, '');
  return !!name && hosts.some((host) => new URL(host).hostname === name);
}

/** Decodes until nothing changes, because a server may decode a path more than once. */
function decoded(path: string): string {
  const next = path.replace(/%([0-7][\da-f])/gi, (_, code) =>
    String.fromCharCode(parseInt(code, 16)),
  );
  return next === path ? path : decoded(next);
}

function isFile({ pathname }: URL, kind: keyof typeof ENDINGS): boolean {
  const path = decoded(pathname);
  return (
    (ENDINGS[kind].test(path) || (kind === 'media' && UPLOAD.test(pathname))) &&
    !ACTION.test(path) &&
    (kind === 'page' || !SCRIPT.test(path)) &&
    !pathname.split('/').some((segment) => HIDDEN.test(decoded(segment)))
  );
}

/**
 * Returns the address if a page may load it by itself: other hosts' files, the page's own data, and
 * files on our hosts. Returns an empty text if it could make one of our servers act.
 */
export function fileAddress(address: string, kind: keyof typeof ENDINGS = 'media'): string {
  const url = read(address);
  if (!url) return '';
  const isHarmless =
    !isOwn(url) ||
    isFile(url, kind) ||
    (kind === 'media' && (GIVES_PICTURE.test(url.pathname) || isOnPhone(url)));
  return isHarmless ? address : '';
}

const isOnPhone = ({ pathname }: URL) => isNativeApp() && ON_PHONE.test(pathname);

/** Returns the address if a link may lead there; an empty text if one of our servers would act. */
export function linkAddress(address: string): string {
  const url = read(address);
  return url && isOwn(url) && isAction(url) ? '' : address;
}

const isAction = ({ pathname }: URL) =>
  ACTION.test(decoded(pathname)) && !OPENS_PAGE.test(pathname);

/**
 * The same for a document. It may have any name, but must not be a page that a server generates.
 */
export function documentAddress(address: string): string {
  const url = read(address);
  const path = url && isOwn(url) ? decoded(url.pathname) : '';
  return ACTION.test(path) || SCRIPT.test(path) ? '' : address;
}

const LOADS = /url\(\s*(?:"([^"\\]*)"|'([^'\\]*)'|([^"'()\\]*))\s*\)/gi;

/**
 * Returns a style's value, or an empty text if it would load something that a page may not load by
 * itself.
 */
export function styleValue(value: string): string {
  if (!/[(\\]/.test(value)) return value;
  const rest = value.replace(LOADS, (_, ...[a, b, c]: string[]) =>
    fileAddress((a ?? b ?? c).trim()) ? '' : '\\',
  );
  return /\\|url\(|src\(|image/i.test(rest) ? '' : value;
}

/**
 * Returns the full address of a picture on one of the given hosts, which are ours. Undefined for
 * all others, so that no other site learns who is looking. An address without a host belongs to the
 * first one.
 */
export function pictureFile(address: string, hosts = ownHosts): string | undefined {
  const url = read(address, hosts[0]);
  return url && isOwn(url, hosts) && isFile(url, 'media') ? url.href : undefined;
}

/** Whether the address is a web page of another site. */
export function isForeignPage(address: string): boolean {
  const url = read(address);
  return !!url && /^https?:$/.test(url.protocol) && !isOwn(url);
}

/** Whether the address belongs to the app, and so may appear in the browser's address bar. */
export function isAppAddress(address: string): boolean {
  const url = read(address);
  return url?.origin === location.origin && /^\/(?:kv\/)?app\//.test(url.pathname);
}
