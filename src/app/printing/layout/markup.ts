import { sanitiseHtml } from '../../ui/sanitise';
import { type Face, joinRun, type Paragraph, type Run } from './text';

const BLOCKS =
  /^(address|article|blockquote|caption|div|figcaption|figure|h[1-6]|hr|li|ol|p|pre|section|table|tbody|td|tfoot|th|thead|tr|ul)$/;
const BOLD = /^(b|h[1-6]|strong|th)$/;
const ITALIC = /^(cite|em|i)$/;
const UNDERLINE = /^(ins|u)$/;
const STRIKE = /^(del|s)$/;

interface Context {
  bold?: boolean;
  italic?: boolean;
  underline?: boolean;
  strike?: boolean;
  lists: readonly string[];
  /** Whether the text is in a table row, which is printed as one line. */
  isInRow?: boolean;
}

/**
 * Converts the markup of a field or note into paragraphs. Another user may have written it, so it
 * is sanitised, then parsed without loading or running anything.
 */
export function paragraphsOf(markup: string, face: 'normal' | 'bold' = 'normal'): Paragraph[] {
  const clean = sanitiseHtml(markup);
  const { body } = new DOMParser().parseFromString(clean, 'text/html');
  const reader = new Reader();
  reader.read(body, { bold: face === 'bold', lists: [] });
  return reader.finish();
}

class Reader {
  private readonly text: Paragraph[] = [];
  private current: Paragraph | undefined;
  private apart = false;
  /** Whether the next letters belong to the previous word. */
  private inWord = false;
  private marker: string | undefined;
  /**
   * Line breaks since the last letter: one starts a new line, two add a small gap, three an empty
   * line.
   */
  private breaks = 0;
  private isBlockEmpty = true;

  read(element: Element, context: Context): void {
    for (const node of element.childNodes) {
      if (node.nodeType === Node.TEXT_NODE) this.write(node.nodeValue ?? '', context);
      else if (node.nodeType === Node.ELEMENT_NODE) this.enter(node as Element, context);
    }
  }

  finish(): Paragraph[] {
    this.endBlock({ lists: [] });
    const { text } = this;
    const isBlank = ({ words, marker }: Paragraph) => !words.length && !marker;
    while (text.length && isBlank(text[0])) text.shift();
    while (text.length && isBlank(text[text.length - 1])) text.pop();
    return text;
  }

  private enter(element: Element, context: Context): void {
    const tag = element.localName;
    if (tag === 'br') {
      if (!context.isInRow) this.breaks++;
      this.inWord = false;
      return;
    }
    const isList = tag === 'ul' || tag === 'ol';
    const inner = {
      bold: context.bold || BOLD.test(tag),
      italic: context.italic || ITALIC.test(tag),
      underline: context.underline || UNDERLINE.test(tag),
      strike: context.strike || STRIKE.test(tag),
      lists: isList
        ? [...context.lists, markerOf(element, element.childElementCount - 1)]
        : context.lists,
      isInRow: context.isInRow || tag === 'tr',
    };
    if (!BLOCKS.test(tag)) {
      this.read(element, inner);
      const address = tag === 'a' && unwrittenAddress(element);
      if (address) this.write(` (${address})`, context);
      return;
    }
    if (context.isInRow) {
      this.inWord = false;
      if (/^t[dh]$/.test(tag) && element.previousElementSibling) this.write(' | ', context);
      this.read(element, inner);
      this.inWord = false;
      return;
    }
    this.endBlock(context);
    // An item without text still gets its bullet or number, on a line of its own.
    if (isList && this.marker) this.leaveLine(context);
    if (tag === 'li') this.marker = markerIn(element);
    this.read(element, inner);
    this.endBlock(inner);
    if (tag === 'li' && this.marker) this.leaveLine(inner);
  }

  private write(data: string, context: Context): void {
    const face = `${context.bold ? 'bold' : ''}${context.italic ? 'italic' : ''}` || 'normal';
    // Split at spaces, and remove invisible characters that would break a word in two.
    const parts = data
      .normalize('NFC')
      .replace(/[\u00ad\u200b\ufeff]/g, '')
      .split(/[ \t\r\n\f]+/);
    parts.forEach((letters, index) => {
      if (index) this.inWord = false;
      const { underline, strike } = context;
      if (letters) this.letters({ text: letters, face: face as Face, underline, strike }, context);
    });
  }

  private letters(run: Run, context: Context): void {
    if (this.breaks) this.current = undefined;
    if (this.breaks > 1) this.apart = true;
    if (this.breaks > 2) this.leaveLine(context);
    this.breaks = 0;
    this.isBlockEmpty = false;
    const { words } = this.paragraph(context);
    const last = words.at(-1)?.runs;
    if (!this.inWord || !last) words.push({ runs: [run] });
    else joinRun(last, run);
    this.inWord = true;
  }

  private paragraph({ lists }: Context): Paragraph {
    if (!this.current) {
      this.current = { words: [], lists, apart: this.apart, marker: this.marker };
      this.text.push(this.current);
      this.marker = undefined;
      this.apart = false;
    }
    return this.current;
  }

  private leaveLine(context: Context): void {
    this.paragraph(context);
    this.current = undefined;
  }

  private endBlock(context: Context): void {
    if (this.isBlockEmpty && this.breaks) this.leaveLine(context);
    this.breaks = 0;
    this.isBlockEmpty = true;
    this.current = undefined;
    this.inWord = false;
    this.apart = true;
  }
}

/** Returns a link's address unless its words contain it. */
function unwrittenAddress(link: Element): string {
  const href = link.getAttribute('href') ?? '';
  const bare = (address: string) => address.replace(/^(?:https?:\/\/|mailto:|tel:)|\/$/gi, '');
  return link.textContent.includes(bare(href)) ? '' : href;
}

/** Returns the bullet of a list, or the number of the item at an index. */
const markerOf = (list: Element, index: number): string =>
  list.localName === 'ol' ? `${firstNumber(list) + index}.` : '\u2022';

const firstNumber = (list: Element): number => parseInt(list.getAttribute('start') ?? '', 10) || 1;

function markerIn(item: Element): string {
  const list = item.parentElement!;
  return markerOf(list, [...list.children].indexOf(item));
}
