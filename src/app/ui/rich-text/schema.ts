/*
 * Defines the two schemas that the reader, the writer and the tools share: what a node may
 * contain, which HTML it is read from and which HTML it becomes. `fullText` spreads the same
 * `nodes` and `marks` and adds its own, so a change to a shared entry affects both. Order matters
 * too: `paragraph` is the first block and so the default one, and marks nest in the order in which
 * they are listed.
 */
import { type MarkSpec, type NodeSpec, Schema } from 'prosemirror-model';

/*
 * Rich text can hold paragraphs, lists, pictures, links and four kinds of emphasis. Everything else
 * in a text is converted to the nearest of these.
 */

const nodes: Record<string, NodeSpec> = {
  doc: { content: 'block+' },
  paragraph: {
    group: 'block',
    content: 'inline*',
    parseDOM: [{ tag: 'p' }],
    // The 0 marks the place where the content goes.
    toDOM: () => ['p', 0],
  },
  bulletList: {
    group: 'block',
    content: 'listItem+',
    parseDOM: [{ tag: 'ul' }],
    toDOM: () => ['ul', 0],
  },
  orderedList: {
    group: 'block',
    content: 'listItem+',
    attrs: { start: { default: 1 } },
    parseDOM: [{ tag: 'ol', getAttrs: (list) => ({ start: (list as HTMLOListElement).start }) }],
    // A list that starts at 1 is written as a plain `<ol>`, and one that starts at 3 as `<ol
    // start="3">`. Reading fits this, because the browser reports 1 when the attribute is absent.
    toDOM: ({ attrs }) => ['ol', attrs['start'] === 1 ? {} : attrs, 0],
  },
  listItem: {
    content: 'paragraph block*',
    defining: true,
    parseDOM: [{ tag: 'li' }],
    toDOM: () => ['li', 0],
  },
  text: { group: 'inline' },
  lineBreak: {
    group: 'inline',
    inline: true,
    selectable: false,
    linebreakReplacement: true,
    // Gives a break a character in `textContent`; without it, "One" and "two" would run together.
    leafText: () => '\n',
    parseDOM: [{ tag: 'br' }],
    toDOM: () => ['br'],
  },
  /** Existing pictures are kept, but the editor can't add any. */
  picture: {
    group: 'inline',
    inline: true,
    attrs: { src: {}, alt: { default: null }, width: { default: null } },
    parseDOM: [{ tag: 'img[src]', getAttrs: attributes('src', 'alt', 'width') }],
    // The serializer leaves out attributes that are null, so a picture without `alt` or `width` is
    // written without them.
    toDOM: ({ attrs }) => ['img', attrs],
  },
};

const marks: Record<string, MarkSpec> = {
  link: {
    attrs: { href: {} },
    inclusive: false,
    parseDOM: [{ tag: 'a[href]', getAttrs: attributes('href') }],
    // `target` and `rel` aren't kept in the document but are added whenever a link is written.
    toDOM: ({ attrs }) => ['a', { ...attrs, target: '_blank', rel: 'noopener' }, 0],
  },
  bold: {
    parseDOM: [
      { tag: 'strong' },
      // Some word processors wrap copied text in a `b` that is not bold.
      { tag: 'b', getAttrs: (element) => element.style.fontWeight !== 'normal' && null },
      { style: 'font-weight=400', clearMark: ({ type }) => type.name === 'bold' },
      {
        style: 'font-weight',
        // In a parse rule, false means no match and null means a match without attributes. So
        // "700" gives null and makes the text bold, while "500" gives false.
        getAttrs: (weight) => /^(bold(er)?|[6-9]\d\d)$/.test(weight) && null,
      },
    ],
    toDOM: () => ['strong', 0],
  },
  italic: {
    parseDOM: [{ tag: 'em' }, { tag: 'i' }, { style: 'font-style=italic' }],
    toDOM: () => ['em', 0],
  },
  underline: {
    parseDOM: [{ tag: 'u' }, { tag: 'ins' }, decoration('underline')],
    toDOM: () => ['u', 0],
  },
  strike: {
    parseDOM: [{ tag: 's' }, { tag: 'del' }, { tag: 'strike' }, decoration('line-through')],
    toDOM: () => ['s', 0],
  },
};

/**
 * Makes a `getAttrs` function that copies these HTML attributes under the same names, with null
 * for one that is absent.
 */
function attributes(...names: string[]) {
  return (element: HTMLElement) =>
    Object.fromEntries(names.map((name) => [name, element.getAttribute(name)]));
}

function decoration(line: string) {
  // Searches within the value, because it can hold more than the line, as in "underline dotted".
  const getAttrs = (value: string) => value.includes(line) && null;
  return { style: 'text-decoration', getAttrs };
}

export const richText = new Schema({ nodes, marks });

const colour = (property: string): MarkSpec => ({
  attrs: { value: {} },
  parseDOM: [{ style: property, getAttrs: (value) => ({ value }) }],
  // The same property is read and written, so a colour returns to the style that it came from.
  toDOM: ({ attrs }) => ['span', { style: `${property}: ${attrs['value']}` }, 0],
});

/** For staff who edit the texts of others: also quotes, code and colours. */
export const fullText = new Schema({
  nodes: {
    ...nodes,
    quote: {
      content: 'block+',
      group: 'block',
      parseDOM: [{ tag: 'blockquote' }],
      toDOM: () => ['blockquote', 0],
    },
    code: {
      content: 'text*',
      group: 'block',
      marks: '',
      code: true,
      parseDOM: [{ tag: 'pre', preserveWhitespace: 'full' }],
      // The rule above reads with `preserveWhitespace: 'full'`, so double spaces and newlines are
      // still in the text here.
      toDOM: () => ['pre', 0],
    },
  },
  marks: { ...marks, colour: colour('color'), marker: colour('background-color') },
});
