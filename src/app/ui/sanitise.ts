import createPurifier from 'dompurify';
import { isForeignPage, linkAddress, pictureFile } from '../core/http/own-addresses';
import { isTextColour } from './text-colours';
import { keepLoneSigns } from './texts';

/*
 * The one place where outside markup becomes fit to be shown. Each kind of markup has its own
 * purifier, since their rules are hooks that one instance would share.
 */

const TEXT_TAGS =
  'a abbr b blockquote br caption cite code del div em figcaption figure h1 h2 h3 h4 h5 h6 hr i img ins li ol p pre q s small span strong sub sup table tbody td tfoot th thead tr u ul';
const TEXT_ATTRIBUTES = 'alt colspan height href rowspan src style target title width';
/** Web and mail addresses, telephone numbers, and addresses without a scheme, which lie on the page's own host. */
const ADDRESS = /^(?:(?:https?|mailto|tel|sms):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i;

/**
 * Takes the address from a picture that would ask one of our servers for something else. Other sites
 * show theirs, and don't learn on which page.
 */
export function keepSafePicture(element: Element): void {
  const address = element.getAttribute('src');
  if (address === null) return;
  if (isForeignPage(address)) element.setAttribute('referrerpolicy', 'no-referrer');
  else if (!pictureFile(address)) element.removeAttribute('src');
}

/** A link leads to a page: one that makes a server act for whoever follows it is none. */
function keepPageLink(element: Element): void {
  const address = element.getAttribute('href');
  if (address !== null && !linkAddress(address)) element.removeAttribute('href');
}

const forTexts = createPurifier(window);
forTexts.setConfig({
  ALLOWED_TAGS: TEXT_TAGS.split(' '),
  ALLOWED_ATTR: TEXT_ATTRIBUTES.split(' '),
  ALLOWED_URI_REGEXP: ADDRESS,
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
});
forTexts.addHook('uponSanitizeAttribute', (_element, attribute) => {
  if (attribute.attrName === 'style') attribute.keepAttr = isTextColour(attribute.attrValue);
});
forTexts.addHook('afterSanitizeAttributes', (element) => {
  if (element.hasAttribute('target')) element.setAttribute('rel', 'noopener');
  keepSafePicture(element);
  keepPageLink(element);
});

/**
 * Formatted text with links and pictures; nothing in it runs, and no link hands on this window. People
 * type a "<" of their own, too.
 */
export function sanitiseHtml(markup: string): string {
  // Most texts of a long page are plain words.
  return /[<&]/.test(markup) ? forTexts.sanitize(keepLoneSigns(markup)) : markup;
}
