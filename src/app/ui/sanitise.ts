import createPurifier from 'dompurify';
import { keepLoneSigns } from '../core/general-utils.service';
import { isForeignPage, linkAddress, pictureFile } from '../core/http/own-addresses';
import { isTextColour } from './text-colours';
import { keepLines } from './texts';

/*
 * All markup from outside is sanitised here before it is shown. Each kind of markup has its own
 * purifier, because hooks apply to everything that a purifier cleans.
 */

const TEXT_TAGS =
  'a abbr b blockquote br caption cite code del div em figcaption figure h1 h2 h3 h4 h5 h6 hr i img ins li ol p pre q s small span strong sub sup table tbody td tfoot th thead tr u ul';
const TEXT_ATTRIBUTES = 'alt colspan height href rowspan src start style target title width';
/**
 * Web and mail addresses, telephone numbers, and addresses without a scheme, which are on the
 * page's own host.
 */
const ADDRESS = /^(?:(?:https?|mailto|tel|sms):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i;

/**
 * Removes a picture's address if it would ask one of our servers for anything but a picture. Other
 * sites don't learn on which page their pictures are shown.
 */
export function keepSafePicture(element: Element): void {
  const address = element.getAttribute('src');
  if (address === null) return;
  if (isForeignPage(address)) element.setAttribute('referrerpolicy', 'no-referrer');
  else if (!pictureFile(address)) element.removeAttribute('src');
}

/** Removes a link's address if it would make a server act for the user who follows it. */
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
 * Sanitises formatted text with links and pictures. Scripts are removed, and pages opened by links
 * get no access to this window. In a text that was typed into a plain field, lines and "<" are
 * kept.
 */
export function sanitiseHtml(markup: string): string {
  const text = keepLines(markup);
  // Most texts are plain and need no cleaning.
  return /[<&]/.test(text) ? forTexts.sanitize(keepLoneSigns(text)) : text;
}
