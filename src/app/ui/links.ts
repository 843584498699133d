import { find } from 'linkifyjs';
import { keepLoneSigns, truncate } from '../core/general-utils.service';
import { linkAddress } from '../core/http/own-addresses';

const SHOWN_LENGTH = 25;
const BYTE = '(?:25[0-5]|2[0-4]\\d|1?\\d?\\d)';
const IP_ADDRESS = new RegExp(
  `(?<![\\w.])(?:${BYTE}\\.){3}${BYTE}(?::\\d+)?(?:/\\S*)?(?![\\w.])`,
  'g',
);

/**
 * Turns web, mail and IP addresses in a text or markup into links that open outside the app.
 * Existing links stay as they are. The result still has to be sanitised.
 */
export function anchorMe(text: string | null | undefined, mode?: string): string {
  if (!text) return '';
  const page = new DOMParser().parseFromString(keepLoneSigns(prepare(text, mode)), 'text/html');
  const walker = page.createTreeWalker(page.body, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode as Text);
  for (const node of texts) {
    if (!node.parentElement?.closest('a')) node.replaceWith(...linked(node.data, page));
  }
  return page.body.innerHTML;
}

function prepare(text: string, mode?: string): string {
  if (mode === 'andFormat') return text.replaceAll('\n', '<br/>');
  if (mode === 'b4r' || mode === 'checkPersonalisation') return text.replace('_b4r_', '|');
  return text;
}

function linked(text: string, page: Document): (Node | string)[] {
  const parts: (Node | string)[] = [];
  let end = 0;
  for (const { start, address, href } of addressesIn(text)) {
    // Addresses that are not allowed as links stay plain text.
    if (start < end || !linkAddress(href)) continue;
    const link = page.createElement('a');
    link.setAttribute('href', href);
    link.target = '_system';
    link.textContent = truncate(address, SHOWN_LENGTH);
    parts.push(text.slice(end, start), link);
    end = start + address.length;
  }
  return [...parts, text.slice(end)];
}

/** Two sentences without a space between them: "Play the ball.It is fun". */
const MISSING_SPACE = /^[^:/@]*\.\p{Lu}\p{Ll}+$/u;

function addressesIn(text: string): { start: number; address: string; href: string }[] {
  const named = find(text, { defaultProtocol: 'https' })
    .map(({ start, value, href }) => ({ start, address: value, href }))
    .filter(({ address }) => !MISSING_SPACE.test(address));
  const numbered = [...text.matchAll(IP_ADDRESS)].map(({ index, 0: address }) => ({
    start: index,
    address,
    href: `https://${address}`,
  }));
  return [...named, ...numbered].sort((one, other) => one.start - other.start);
}
