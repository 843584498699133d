import { isNativeApp } from '../device/platform';

/*
 * The one place that judges addresses made from what people wrote. Our servers act on plain requests
 * with the reader's cookie, so what a page loads by itself, or a link opens, must never be an action.
 */

const PICTURE = 'png|jpe?g|gif|webp|avif|bmp|svg|heic';
const FILM = 'mp4|m4v|mov|webm|ogv|m3u8|avi|mkv|3gp|mpe?g|wmv';

/** What a file on our own hosts may be, by what it is wanted for. */
const ENDINGS = {
  media: new RegExp(`\\.(?:${PICTURE}|${FILM})$`, 'i'),
  page: /\.(?:html|jsp)$/i,
};

/** A file that somebody has sent, stored under the name that its owner gave it: "photo.jfif", "photo". */
const UPLOAD = /^\/+(?:thumbnail\/+)?upload\/users\/\d+\/\w+\/[\w.-]+$/;

/** What our servers do when they are asked, whoever asks. */
const ACTION = /\.do(?![\w .-])|\/servlet\//i;
const SCRIPT = /\.jsp(?![\w .-])/i;
/** A segment that holds more than its dots and slashes show may end elsewhere for a server. */
const HIDDEN = /[;\\/?\0]/;

/** Actions that give a picture: the one that counts views, and those that hand on other pictures. */
const GIVES_PICTURE =
  /^\/+(?:AddLogEvent\.do|drills\/i\/v5\/imageProxy\.jsp|corvane\/proxy\/imgProxy\.jsp)$/;
/** Actions that people open: plans and drawings that were shared, and the staff's editor of drills. */
const OPENS_PAGE =
  /^\/+(?:kv\/)?(?:drills\/(?:O(?:PS|CB)|EditSession)|adminapp\/EditPractice)\.do$/;
/** Files of the phone, as its web view names them. */
const ON_PHONE = /^\/_capacitor_(?:file|content)_\//;

/** The deployment's own; texts find what they name without a host on the first. */
let ownHosts: readonly string[] = [location.origin];

/** Names the deployment's own hosts, once at the start. */
export function takeOwnHosts(hosts: readonly string[]): void {
  ownHosts = hosts;
}

function read(address: string, base = document.baseURI): URL | undefined {
  return URL.canParse(address, base) ? new URL(address, base) : undefined;
}

/** Cookies go to a name, whatever the scheme and the port. */
function isOwn({ hostname }: URL, hosts = ownHosts): boolean {
  const name = hostname.replace(/\.$/, '');
  return !!name && hosts.some((host) => new URL(host).hostname === name);
}

/** A server may decode more than once on its way to an action. */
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
 * The address as it came when a page may load it unasked: other hosts' files, the page's own data and
 * files of our hosts. Empty for whatever could make one of our servers act.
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

/** The address as it came when a link may lead there; empty when one of our servers would act. */
export function linkAddress(address: string): string {
  const url = read(address);
  return url && isOwn(url) && isAction(url) ? '' : address;
}

const isAction = ({ pathname }: URL) =>
  ACTION.test(decoded(pathname)) && !OPENS_PAGE.test(pathname);

/** The same for a document, which may have any name but is no page that a server makes. */
export function documentAddress(address: string): string {
  const url = read(address);
  const path = url && isOwn(url) ? decoded(url.pathname) : '';
  return ACTION.test(path) || SCRIPT.test(path) ? '' : address;
}

const LOADS = /url\(\s*(?:"([^"\\]*)"|'([^'\\]*)'|([^"'()\\]*))\s*\)/gi;

/** A style's value as it came; empty when it would load what no page may load unasked. */
export function styleValue(value: string): string {
  if (!/[(\\]/.test(value)) return value;
  const rest = value.replace(LOADS, (_, ...[a, b, c]: string[]) =>
    fileAddress((a ?? b ?? c).trim()) ? '' : '\\',
  );
  return /\\|url\(|src\(|image/i.test(rest) ? '' : value;
}

/**
 * The whole address of a picture file on one of the given hosts, which are ours; absent for every
 * other, that no stranger learns who is looking. An address without a host lies on the first.
 */
export function pictureFile(address: string, hosts = ownHosts): string | undefined {
  const url = read(address, hosts[0]);
  return url && isOwn(url, hosts) && isFile(url, 'media') ? url.href : undefined;
}

/** Something on the web that is none of ours. */
export function isForeignPage(address: string): boolean {
  const url = read(address);
  return !!url && /^https?:$/.test(url.protocol) && !isOwn(url);
}

/** Below the app itself, where the browser's own address may stand. */
export function isAppAddress(address: string): boolean {
  const url = read(address);
  return url?.origin === location.origin && /^\/(?:kv\/)?app\//.test(url.pathname);
}
