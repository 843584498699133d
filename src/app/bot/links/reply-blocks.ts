import { Marked } from 'marked';
import { sanitiseHtml } from '../../ui/sanitise';
import { attachmentStatus, type BotAttachment } from './bot-attachment';

const converter = new Marked({ gfm: true, breaks: false, async: false });
/** For people's own words: to them "<girls>" is no tag. */
const wordsAlone = new Marked({
  gfm: true,
  breaks: false,
  async: false,
  tokenizer: { html: () => undefined, tag: () => undefined },
});
/** How the assistant cites its sources, for nobody but itself. */
const SOURCE_MARK = /\u3010\d+(?::\d+)?\u2020source\u3011/g;

/** The paragraphs, lists and tables of a Markdown text, each as raw markup that is not fit to be shown yet. */
export function markdownBlocks(text: string, isTyped = false): string[] {
  const markdown = isTyped ? wordsAlone : converter;
  return markdown
    .lexer(text.replace(SOURCE_MARK, ''))
    .filter(({ type }) => type !== 'space' && type !== 'def')
    .map((token) => markdown.parser([token]));
}

/** A block with its links as their checks have found them, cleaned last. */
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
    if (status !== 'valid') {
      link.replaceWith(mark('small', status === 'invalid' ? ';( bad link' : 'pending'));
      continue;
    }
    link.before(mark('sup', `${1 + good.findIndex(({ url }) => url === attachment.url)}`), ' ');
  }
  return body.innerHTML;
}

/** Texts have no classes of their own: these two elements get their looks where replies are shown. */
function mark(name: 'small' | 'sup', text: string): HTMLElement {
  const element = document.createElement(name);
  element.textContent = text;
  return element;
}

/** The converter escapes what addresses may not hold. */
export function isSameAddress(url: string, address: string): boolean {
  return url === address || encodeURI(url).replaceAll('%25', '%') === address;
}

/** A text as it is read out. */
export function plainText(text: string): string {
  const markup = markdownBlocks(text).join(' ');
  return new DOMParser().parseFromString(markup, 'text/html').body.textContent.trim();
}
