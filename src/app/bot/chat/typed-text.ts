import { Typewriter } from './typewriter';

interface Block {
  /** As it was last drawn. */
  markup: string;
  element: HTMLElement;
  writer: Typewriter;
  letters: number;
}

/** More than any text has. */
export const ALL = Number.MAX_SAFE_INTEGER;

/**
 * A text in blocks, of which only as many are drawn as have been typed. Each is cleaned when its turn
 * comes, and drawn anew when its markup has changed since.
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
      // Only links change by themselves.
      if (source === former[index] && !source.includes('<a ')) return;
      const markup = clean(source);
      if (markup === block.markup) return;
      block.element.replaceChildren();
      Object.assign(block, { markup, writer: writerOf(markup, block.element) });
      block.writer.type(block.letters);
    });
  }

  /** Types on until so many letters stand there. */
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
    const source = this.sources[this.blocks.length];
    if (source === undefined) return false;
    const last = this.blocks.at(-1);
    // A block that is complete stays so, also when its links take more letters later.
    if (last) last.letters = ALL;
    const element = document.createElement('div');
    const markup = this.clean(source);
    this.blocks.push({ markup, element, writer: writerOf(markup, element), letters: 0 });
    this.host.append(element);
    return true;
  }
}

/** The markup has been cleaned. */
function writerOf(markup: string, element: HTMLElement): Typewriter {
  const template = document.createElement('template');
  template.innerHTML = markup;
  return new Typewriter(template.content, element);
}
