import type { EnvironmentProviders, Renderer2 } from '@angular/core';
import { provideRendererWrapper } from './renderers';

/**
 * Lets templates change a page that the browser translates. Chrome puts an element in place of each
 * text and Safari another text, and Firefox may join the texts of a sentence. So the text that a
 * template changes may no longer be on the page. Here it returns to its place first, and the
 * browser then translates it again. If the browser removes a comment, it returns at once, because
 * comments show templates where to insert something.
 */
export function provideTranslatedTexts(): EnvironmentProviders {
  new MutationObserver(noteTaken).observe(document.body, { childList: true, subtree: true });
  return provideRendererWrapper(returnTexts);
}

/** The texts and comments that templates have put on the page. */
const own = new WeakSet<Node>();
/** The latest words that a template has written into each of its texts. */
const written = new WeakMap<Node, string>();
/** Elements in which one translation stands for several texts. */
const merged = new WeakSet<Node>();
/** For each text that the browser has taken from the page, the translation in its place. */
const replacements = new WeakMap<Node, ChildNode>();
/** For each translation on the page, the text that it replaces. */
const replaced = new WeakMap<Node, Node>();

function noteTaken(records: MutationRecord[]): void {
  if (!records.some(({ removedNodes }) => [...removedNodes].some(isTaken))) return;
  const added = new Map<Node, ChildNode[]>();
  for (const { target, addedNodes } of records) {
    const isNew = (node: Node) =>
      node.parentNode === target && !own.has(node) && !replaced.has(node);
    const found = [...addedNodes].filter(isNew) as ChildNode[];
    if (found.length) added.set(target, [...(added.get(target) ?? []), ...found]);
  }
  // Begin with the node that was removed last, because the others were in front of it.
  for (const { target, removedNodes, nextSibling } of records.reverse()) {
    let next = nextSibling;
    for (const node of [...removedNodes].reverse()) {
      if (isTaken(node)) notePlace(node, target, next, added.get(target));
      next = node;
    }
  }
}

/** Whether the browser has removed this text or comment, or the latest translation of a text. */
function isTaken(node: Node): boolean {
  const text = replaced.get(node) ?? node;
  return own.has(text) && !text.parentNode && !replacements.get(text)?.parentNode;
}

/** Notes what the browser has put in place of a text, and returns a comment to its place. */
function notePlace(node: Node, parent: Node, next: Node | null, added: ChildNode[] = []): void {
  const after = (next && replacements.get(next)) ?? next;
  const nextNode = after?.parentNode === parent ? after : null;
  if (node instanceof Comment) {
    parent.insertBefore(node, nextNode);
    return;
  }
  const text = replaced.get(node) ?? node;
  let replacement = added.pop();
  if (!replacement) {
    replacement = parent.insertBefore(new Text(), nextNode);
    merged.add(parent);
  }
  replacements.set(text, replacement);
  replaced.set(replacement, text);
}

const METHODS = [
  'appendChild',
  'insertBefore',
  'removeChild',
  'parentNode',
  'nextSibling',
  'setValue',
] as const;

function returnTexts(renderer: Renderer2): void {
  const { createText } = renderer;
  renderer.createText = (value) => {
    const text: Text = createText.call(renderer, value);
    written.set(text, value);
    return text;
  };
  for (const name of METHODS) {
    const method = renderer[name] as (...parameters: unknown[]) => unknown;
    renderer[name] = (...parameters: unknown[]) => {
      for (const node of parameters) returnText(node as Text);
      const [node, child] = parameters as [Node, Node | string];
      if (name === 'setValue') written.set(node, child as string);
      else if (name === 'removeChild') own.delete(child as Node);
      else if (child instanceof CharacterData) own.add(child);
      return method.apply(renderer, parameters);
    };
  }
}

function returnText(text: Text): void {
  const shown = replacements.get(text);
  const parent = (shown ?? text)?.parentNode;
  if (parent && merged.delete(parent)) {
    for (const one of [...parent.childNodes]) {
      const other = (replaced.get(one) ?? one) as Text;
      returnText(other);
      if (written.has(other)) other.data = written.get(other)!;
    }
  }
  if (!shown) return;
  replacements.delete(text);
  replaced.delete(shown);
  shown.replaceWith(text);
}
