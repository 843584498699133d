import { Marked } from 'marked';
import { escapeHtml } from '../../core/compare';
import { sanitiseHtml } from '../../ui/sanitise';
import { attachmentStatus, type BotAttachment } from './bot-attachment';

const converter = new Marked({ gfm: true, breaks: false, async: false });
/** The assistant's references to its sources, which mean nothing to users. */
const SOURCE_MARK = /\u3010\d+(?::\d+)?\u2020source\u3011/g;

/** Splits Markdown into paragraphs, lists and tables. Their HTML is not sanitised yet. */
export function markdownBlocks(text: string): string[] {
  return converter
    .lexer(text.replace(SOURCE_MARK, ''))
    .filter(({ type }) => type !== 'space' && type !== 'def')
    .map((token) => converter.parser([token]));
}

/** Returns a text that the user typed as HTML that looks the same. */
export const typedBlock = (text: string): string =>
  `<p>${escapeHtml(text).replace(/\r?\n/g, '<br>')}</p>`;

/** Returns the sanitised HTML of a block, with its links marked as good, bad or unchecked. */
export function shownBlock(markup: string, attachments: readonly BotAttachment[]): string {
  return sanitiseHtml(
    attachments.length && markup.includes('<a ') ? withStates(markup, attachments) : markup,
  );
}

function withStates(markup: string, attachments: readonly BotAttachment[]): string {
  const { body } = new DOMParser().parseFromString(markup, 'text/html');
  const good = attachments.filter((each) => attachmentStatus(each) === 'valid');
  for (const link of body.querySelectorAll('a')) {
    const address = link.getAttribute('href') ?? '';
    const attachment = attachments.find(({ url }) => isSameAddress(url, address));
    if (!attachment || link.children.length) continue;
    const status = attachmentStatus(attachment);
    // Only a saved search can confirm a question, but every question opens by its address.
    if (status === 'pending' && attachment.type === 'answer') continue;
    if (status !== 'valid') {
      link.replaceWith(mark('small', status === 'invalid' ? ';( bad link' : 'pending'));
      continue;
    }
    link.before(mark('sup', `${1 + good.findIndex(({ url }) => url === attachment.url)}`), ' ');
  }
  return body.innerHTML;
}

/** Sanitising removes classes, so these elements are styled by their names. */
function mark(name: 'small' | 'sup', text: string): HTMLElement {
  const element = document.createElement(name);
  element.textContent = text;
  return element;
}

/** Addresses in the HTML have escaped characters. */
export function isSameAddress(url: string, address: string): boolean {
  return url === address || encodeURI(url).replaceAll('%25', '%') === address;
}

/** Returns a text for screen readers. */
export function plainText(text: string): string {
  const markup = markdownBlocks(text).join(' ');
  return new DOMParser().parseFromString(markup, 'text/html').body.textContent.trim();
}
