import { sanitiseHtml } from '../../ui/sanitise';
import { type Face, joinRun, type Paragraph, type Run } from './text';

const BLOCKS = /^(address|article|blockquote|caption|div|figcaption|figure|h[1-6]|hr|li|ol|p|pre|section|table|tbody|td|tfoot|th|thead|tr|ul)$/; // prettier-ignore
const BOLD = /^(b|h[1-6]|strong|th)$/;
const ITALIC = /^(cite|em|i)$/;
const UNDERLINE = /^(ins|u)$/;
const STRIKE = /^(del|s)$/;

interface Place {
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

  read(element: Element, place: Place): void {
    for (const node of element.childNodes) {
      if (node.nodeType === Node.TEXT_NODE) this.write(node.nodeValue ?? '', place);
      else if (node.nodeType === Node.ELEMENT_NODE) this.enter(node as Element, place);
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

  private enter(element: Element, place: Place): void {
    const tag = element.localName;
    if (tag === 'br') {
      if (!place.isInRow) this.breaks++;
      this.inWord = false;
      return;
    }
    const isList = tag === 'ul' || tag === 'ol';
    const inner = {
      bold: place.bold || BOLD.test(tag),
      italic: place.italic || ITALIC.test(tag),
      underline: place.underline || UNDERLINE.test(tag),
      strike: place.strike || STRIKE.test(tag),
      lists: isList
        ? [...place.lists, markerOf(element, element.childElementCount - 1)]
        : place.lists,
      isInRow: place.isInRow || tag === 'tr',
    };
    if (!BLOCKS.test(tag)) {
      this.read(element, inner);
      const address = tag === 'a' && unwrittenAddress(element);
      if (address) this.write(` (${address})`, place);
      return;
    }
    if (place.isInRow) {
      this.inWord = false;
      if (/^t[dh]$/.test(tag) && element.previousElementSibling) this.write(' | ', place);
      this.read(element, inner);
      this.inWord = false;
      return;
    }
    this.endBlock(place);
    // An item without text still has its sign, on a line of its own.
    if (isList && this.marker) this.leaveLine(place);
    if (tag === 'li') this.marker = markerIn(element);
    this.read(element, inner);
    this.endBlock(inner);
    if (tag === 'li' && this.marker) this.leaveLine(inner);
  }

  private write(data: string, place: Place): void {
    const face = `${place.bold ? 'bold' : ''}${place.italic ? 'italic' : ''}` || 'normal';
    // Split at spaces, and remove invisible characters that would break a word in two.
    const parts = data.normalize('NFC').replace(/[\u00ad\u200b\ufeff]/g, '').split(/[ \t\r\n\f]+/); // prettier-ignore
    parts.forEach((letters, index) => {
      if (index) this.inWord = false;
      const { underline, strike } = place;
      if (letters) this.letters({ text: letters, face: face as Face, underline, strike }, place);
    });
  }

  private letters(run: Run, place: Place): void {
    if (this.breaks) this.current = undefined;
    if (this.breaks > 1) this.apart = true;
    if (this.breaks > 2) this.leaveLine(place);
    this.breaks = 0;
    this.isBlockEmpty = false;
    const { words } = this.paragraph(place);
    const last = words.at(-1)?.runs;
    if (!this.inWord || !last) words.push({ runs: [run] });
    else joinRun(last, run);
    this.inWord = true;
  }

  private paragraph({ lists }: Place): Paragraph {
    if (!this.current) {
      this.current = { words: [], lists, apart: this.apart, marker: this.marker };
      this.text.push(this.current);
      this.marker = undefined;
      this.apart = false;
    }
    return this.current;
  }

  private leaveLine(place: Place): void {
    this.paragraph(place);
    this.current = undefined;
  }

  private endBlock(place: Place): void {
    if (this.isBlockEmpty && this.breaks) this.leaveLine(place);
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
