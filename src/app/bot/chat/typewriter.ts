/**
 * Copies the contents of one element into another, letter by letter. It only appends, so typing
 * stays fast in long texts.
 */
export class Typewriter {
  private readonly walker: TreeWalker;
  private readonly copies = new Map<Node, Node>();
  private text: Text | undefined;
  private source = '';
  private position = 0;

  constructor(from: Node, to: Node) {
    this.walker = document.createTreeWalker(from, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT);
    this.copies.set(from, to);
  }

  /** Types the given number of letters. Returns how many are left over when the text has ended. */
  type(letters: number): number {
    let left = letters;
    while (left > 0) {
      if (this.position < this.source.length) left -= this.typeOn(left);
      else if (!this.goOn()) return left;
    }
    return 0;
  }

  private typeOn(letters: number): number {
    let end = this.position + letters;
    // Don't split emojis.
    if (/[\uD800-\uDBFF]/.test(this.source[end - 1] ?? '')) end++;
    const piece = this.source.slice(this.position, end);
    this.text?.appendData(piece);
    this.position += piece.length;
    return piece.length;
  }

  private goOn(): boolean {
    const node = this.walker.nextNode();
    if (!node?.parentNode) return false;
    const copy = node.cloneNode(false);
    this.copies.set(node, copy);
    if (copy instanceof Text) {
      this.text = copy;
      this.source = copy.data;
      this.position = 0;
      copy.data = '';
    }
    this.copies.get(node.parentNode)?.appendChild(copy);
    return true;
  }
}
