import { sanitiseHtml } from '../../ui/sanitise';
import type { Face, Paragraph, Run } from './text';

const BLOCKS = /^(address|article|blockquote|caption|div|figcaption|figure|h[1-6]|hr|li|ol|p|pre|section|table|tbody|td|tfoot|th|thead|tr|ul)$/; // prettier-ignore
const BOLD = /^(b|h[1-6]|strong|th)$/;
const ITALIC = /^(cite|em|i)$/;

interface Place {
  bold: boolean;
  italic: boolean;
  indent: number;
  /** Whether the text is in a table row, which is printed as one line. */
  isInRow?: boolean;
}

/**
 * Converts the markup of a field or note into paragraphs. Another user may have written it, so it
 * is sanitised, then parsed without loading or running anything.
 */
export function paragraphsOf(markup: string, face: 'normal' | 'bold' = 'normal'): Paragraph[] {
  const safe = sanitiseHtml(markup);
  const clean = /<[a-z]/i.test(safe) ? safe : safe.replace(/\r?\n/g, '<br>');
  const { body } = new DOMParser().parseFromString(clean, 'text/html');
  const reader = new Reader();
  reader.read(body, { bold: face === 'bold', italic: false, indent: 0 });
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
    this.endBlock();
    const { text } = this;
    while (text.length && !text[0].words.length) text.shift();
    while (text.length && !text[text.length - 1].words.length) text.pop();
    return text;
  }

  private enter(element: Element, place: Place): void {
    const tag = element.localName;
    if (tag === 'br') {
      if (!place.isInRow) this.breaks++;
      this.inWord = false;
      return;
    }
    const inner = {
      bold: place.bold || BOLD.test(tag),
      italic: place.italic || ITALIC.test(tag),
      indent: place.indent + (tag === 'ul' || tag === 'ol' ? 1 : 0),
      isInRow: place.isInRow || tag === 'tr',
    };
    if (!BLOCKS.test(tag)) {
      this.read(element, inner);
      return;
    }
    if (place.isInRow) {
      this.inWord = false;
      if (/^t[dh]$/.test(tag) && element.previousElementSibling) this.write(' | ', place);
      this.read(element, inner);
      this.inWord = false;
      return;
    }
    this.endBlock();
    if (tag === 'li') this.marker = markerOf(element);
    this.read(element, inner);
    this.endBlock();
  }

  private write(data: string, place: Place): void {
    const face = `${place.bold ? 'bold' : ''}${place.italic ? 'italic' : ''}` || 'normal';
    // Split at spaces, and remove invisible characters that would break a word in two.
    const parts = data.normalize('NFC').replace(/[\u00ad\u200b\ufeff]/g, '').split(/[ \t\r\n\f]+/); // prettier-ignore
    parts.forEach((letters, index) => {
      if (index) this.inWord = false;
      if (letters) this.letters({ text: letters, face: face as Face }, place);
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
    else if (last.at(-1)?.face === run.face) last[last.length - 1].text += run.text;
    else last.push(run);
    this.inWord = true;
  }

  private paragraph({ indent }: Place): Paragraph {
    if (!this.current) {
      this.current = { words: [], indent, apart: this.apart, marker: this.marker };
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

  private endBlock(): void {
    if (this.isBlockEmpty && this.breaks) this.leaveLine({ bold: false, italic: false, indent: 0 });
    this.breaks = 0;
    this.isBlockEmpty = true;
    this.current = undefined;
    this.inWord = false;
    this.apart = true;
  }
}

function markerOf(entry: Element): string {
  const list = entry.parentElement;
  if (list?.localName !== 'ol') return '\u2022';
  return `${[...list.children].indexOf(entry) + 1}.`;
}
