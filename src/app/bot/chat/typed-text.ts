import { Typewriter } from './typewriter';

interface Block {
  /** The HTML that was last rendered. */
  markup: string;
  element: HTMLElement;
  writer: Typewriter;
  letters: number;
}

/** More letters than any text has. */
export const ALL = Number.MAX_SAFE_INTEGER;

/**
 * A text in blocks that is rendered only as far as it has been typed. A block is sanitised when its
 * turn comes, and rendered again if its HTML changes.
 */
export class TypedText {
  private readonly blocks: Block[] = [];
  private sources: readonly string[] = [];
  private clean: (markup: string) => string = () => '';
  private letters = 0;

  constructor(private readonly host: HTMLElement) {}

  update(sources: readonly string[], clean: (markup: string) => string): void {
    const former = this.sources;
    this.sources = sources;
    this.clean = clean;
    for (const { element } of this.blocks.splice(sources.length)) element.remove();
    this.blocks.forEach((block, index) => {
      const source = sources[index];
      // If the source is the same, only links can have changed.
      if (source === former[index] && !source.includes('<a ')) return;
      const markup = clean(source);
      if (markup === block.markup) return;
      block.element.replaceChildren();
      Object.assign(block, { markup, writer: writerOf(markup, block.element) });
      block.writer.type(block.letters);
    });
  }

  /** Types until the given number of letters is shown. */
  typeUpTo(letters: number): void {
    for (let wanted; (wanted = Math.floor(letters) - this.letters) > 0;) {
      const block = this.blocks.at(-1);
      const typed = block ? wanted - block.writer.type(wanted) : 0;
      if (block) block.letters += typed;
      this.letters += typed;
      if (typed < wanted && !this.beginBlock()) return;
    }
  }

  private beginBlock(): boolean {
    const last = this.blocks.at(-1);
    // A finished block stays complete, even if its links get longer texts later.
    if (last && last.letters !== ALL) {
      last.letters = ALL;
      offerToTranslate(last.element);
    }
    const source = this.sources[this.blocks.length];
    if (source === undefined) return false;
    const element = document.createElement('div');
    // The browser would replace the text that is being typed.
    element.translate = false;
    const markup = this.clean(source);
    this.blocks.push({ markup, element, writer: writerOf(markup, element), letters: 0 });
    this.host.append(element);
    return true;
  }
}

/** Browsers translate only texts that are new on the page, so this adds each text once more. */
function offerToTranslate(element: HTMLElement): void {
  element.removeAttribute('translate');
  const selection = getSelection();
  // The user may be about to copy something, and would lose the selection.
  if (selection?.type === 'Range' && selection.containsNode(element, true)) return;
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) (texts.currentNode as Text).replaceWith(texts.currentNode);
}

/** Expects sanitised HTML. */
function writerOf(markup: string, element: HTMLElement): Typewriter {
  const template = document.createElement('template');
  template.innerHTML = markup;
  return new Typewriter(template.content, element);
}
