import {
  DOMParser as MarkupReader,
  DOMSerializer,
  Fragment,
  type Mark,
  type Node,
  type ParseOptions,
  type Schema,
  Slice,
} from 'prosemirror-model';
import { keepLoneSigns } from '../../core/general-utils.service';
import { keepSafePicture, sanitiseHtml } from '../sanitise';
import { keepLines } from '../texts';
import { richText } from './schema';

/** Reads stored or pasted markup without losing any text. */
class Reader extends MarkupReader {
  override parse(body: HTMLElement, options?: ParseOptions): Node {
    return super.parse(tidied(body), options);
  }

  override parseSlice(body: HTMLElement, options?: ParseOptions): Slice {
    return super.parseSlice(tidied(body), options);
  }
}

export const readerFor = (schema: Schema): MarkupReader =>
  new Reader(schema, MarkupReader.fromSchema(schema).rules);

function tidied(body: HTMLElement): HTMLElement {
  for (const element of body.querySelectorAll<HTMLElement>('[style]')) {
    // The page's security policy ignores `style` attributes in markup, and with them pasted bold
    // text. Styles that are set by script do count.
    element.style.cssText = element.getAttribute('style') ?? '';
  }
  // The editor loads pictures at once, whoever wrote the text.
  for (const picture of body.querySelectorAll('img')) keepSafePicture(picture);
  for (const heading of body.querySelectorAll('h1, h2, h3, h4, h5, h6')) {
    const strong = body.ownerDocument.createElement('strong');
    strong.append(...heading.childNodes);
    heading.append(strong);
  }
  // Word's blank lines contain a space.
  for (const line of body.querySelectorAll('p')) {
    if (line.textContent && !line.textContent.trim() && !line.querySelector('img'))
      line.replaceChildren();
  }
  for (const row of body.querySelectorAll('tr')) row.replaceWith(...linesOfRow(row));
  for (const last of body.querySelectorAll('p > br:last-child, div > br:last-child')) {
    if (!last.nextSibling?.textContent?.trim()) dropLastBreak(last);
  }
  return body;
}

/**
 * Returns a table's row as one line of text, with a space between its cells. If a cell has several
 * lines, they stay, and each cell begins a new one.
 */
function linesOfRow(row: Element): Element[] {
  const lineWith = (...content: (ChildNode | string)[]) => {
    const line = row.ownerDocument.createElement('div');
    line.append(...content);
    return line;
  };
  const cells = [...row.children];
  if (cells.some(hasLines)) return cells.map((cell) => lineWith(...cell.childNodes));
  for (const part of row.querySelectorAll('p, div, br')) part.replaceWith(...part.childNodes, ' ');
  return [lineWith(...cells.flatMap((cell) => [...cell.childNodes, ' ']))];
}

const hasLines = (cell: Element): boolean =>
  [...cell.querySelectorAll('p, div, br')].some(({ nextElementSibling, nextSibling }) =>
    [nextElementSibling, nextSibling].some((next) => next?.textContent?.trim()),
  );

/**
 * Removes a line break at the end of a paragraph, where it shows nothing. A `div` with only a line
 * break becomes an empty paragraph.
 */
function dropLastBreak(last: Element): void {
  const block = last.parentElement;
  last.remove();
  if (block?.tagName === 'DIV' && !block.children.length && !block.textContent?.trim()) {
    block.replaceWith(block.ownerDocument.createElement('p'));
  }
}

/** Reads stored markup, or a text that was typed into a plain field, with its lines and "<". */
export function readMarkup(text: string, schema = richText): Node {
  const html = keepLoneSigns(keepLines(text));
  return readerFor(schema).parse(new DOMParser().parseFromString(html, 'text/html').body);
}

/** Returns the markup to store. An item's only paragraph gets no tag of its own. */
export function writeMarkup(text: Node): string {
  const page = document.createElement('div');
  page.append(DOMSerializer.fromSchema(text.type.schema).serializeFragment(text.content));
  for (const item of page.querySelectorAll('li')) {
    const [first, ...others] = item.children;
    if (first?.tagName === 'P' && others.every(({ tagName }) => /^[UO]L$/.test(tagName))) {
      first.replaceWith(...first.childNodes);
    }
  }
  if (!page.textContent?.trim() && !page.querySelector('img')) return '';
  for (const empty of page.querySelectorAll('p:empty')) empty.append(document.createElement('br'));
  return sanitiseHtml(page.innerHTML);
}

export function withoutOnlyParagraph(markup: string): string {
  return /^<p>((?:(?!<\/?p>).)*)<\/p>$/s.exec(markup)?.[1] ?? markup;
}

/** Word copies a list as paragraphs that start with a sign. Turns them back into a list. */
export function withWordLists(html: string): string {
  if (!/mso-list/i.test(html)) return html;
  const page = new DOMParser().parseFromString(html, 'text/html');
  let list: Element | undefined;
  for (const paragraph of page.querySelectorAll('p')) {
    if (!/mso-list:\s*l\d/i.test(paragraph.getAttribute('style') ?? '')) continue;
    const sign = [...paragraph.querySelectorAll('span')].find((part) =>
      /mso-list:\s*ignore/i.test(part.getAttribute('style') ?? ''),
    );
    const [, number] = /^\s*(\d+|[a-z])[.)]/i.exec(sign?.textContent ?? '') ?? [];
    const kind = number ? 'ol' : 'ul';
    sign?.remove();
    if (list?.localName !== kind || paragraph.previousElementSibling !== list) {
      list = page.createElement(kind);
      if (Number(number) > 1) list.setAttribute('start', number);
      paragraph.before(list);
    }
    const item = page.createElement('li');
    item.append(...paragraph.childNodes);
    list.append(item);
    paragraph.remove();
  }
  return page.body.innerHTML;
}

/**
 * Removes pictures from pasted markup, because they would be missing on paper, and calls `notify`.
 * Emojis that are pictures become text. Text copied from the editor itself keeps its pictures.
 */
export function withoutPictures(html: string, notify: () => void): string {
  if (!/<img/i.test(html) || html.includes('data-pm-slice')) return html;
  const page = new DOMParser().parseFromString(html, 'text/html');
  const isEmoji = ({ alt }: HTMLImageElement) =>
    /\p{Extended_Pictographic}|\p{Regional_Indicator}/u.test(alt);
  const pictures = [...page.querySelectorAll('img')];
  for (const picture of pictures) picture.replaceWith(isEmoji(picture) ? picture.alt : '');
  if (!pictures.every(isEmoji)) notify();
  return page.body.innerHTML;
}

/** Reads pasted plain text. Every line becomes a paragraph, even a blank one. */
export function readLines(text: string, schema: Schema, marks: readonly Mark[]): Slice {
  const lines = text.trimEnd().split(/\r\n?|\n/);
  const { paragraph } = schema.nodes;
  const paragraphs = lines.map((line) =>
    paragraph.create(null, line ? schema.text(line, marks) : null),
  );
  return new Slice(Fragment.from(paragraphs), 1, 1);
}
