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
  new MutationObserver(handleRemovals).observe(document.body, { childList: true, subtree: true });
  return provideRendererWrapper(restoreTexts);
}

/** The texts and comments that templates have added to the page. */
const templateNodes = new WeakSet<Node>();
/** The latest value that a template has written into each of its texts. */
const templateTexts = new WeakMap<Node, string>();
/** Elements in which one translation replaces several texts. */
const mergedParents = new WeakSet<Node>();
/** The translation that replaces each text that the browser has removed. */
const translations = new WeakMap<Node, ChildNode>();
/** The removed text for each translation on the page. */
const originals = new WeakMap<Node, Node>();

function handleRemovals(records: MutationRecord[]): void {
  if (!records.some(({ removedNodes }) => [...removedNodes].some(isRemovedByBrowser))) return;
  const added = new Map<Node, ChildNode[]>();
  for (const { target, addedNodes } of records) {
    const isNew = (node: Node) =>
      node.parentNode === target && !templateNodes.has(node) && !originals.has(node);
    const found = [...addedNodes].filter(isNew) as ChildNode[];
    if (found.length) added.set(target, [...(added.get(target) ?? []), ...found]);
  }
  // Begin with the node that was removed last, because the others were in front of it.
  for (const { target, removedNodes, nextSibling } of records.reverse()) {
    let next = nextSibling;
    for (const node of [...removedNodes].reverse()) {
      if (isRemovedByBrowser(node)) noteTranslation(node, target, next, added.get(target));
      next = node;
    }
  }
}

/** Whether the browser has removed this text or comment, or the latest translation of a text. */
function isRemovedByBrowser(node: Node): boolean {
  const text = originals.get(node) ?? node;
  return templateNodes.has(text) && !text.parentNode && !translations.get(text)?.parentNode;
}

/** Remembers the translation that has replaced a text. Puts a removed comment back. */
function noteTranslation(
  node: Node,
  parent: Node,
  next: Node | null,
  added: ChildNode[] = [],
): void {
  const after = (next && translations.get(next)) ?? next;
  const nextNode = after?.parentNode === parent ? after : null;
  if (node instanceof Comment) {
    parent.insertBefore(node, nextNode);
    return;
  }
  const text = originals.get(node) ?? node;
  let replacement = added.pop();
  if (!replacement) {
    replacement = parent.insertBefore(new Text(), nextNode);
    mergedParents.add(parent);
  }
  translations.set(text, replacement);
  originals.set(replacement, text);
}

const METHODS = [
  'appendChild',
  'insertBefore',
  'removeChild',
  'parentNode',
  'nextSibling',
  'setValue',
] as const;

function restoreTexts(renderer: Renderer2): void {
  const { createText } = renderer;
  renderer.createText = (value) => {
    const text: Text = createText.call(renderer, value);
    templateTexts.set(text, value);
    return text;
  };
  for (const name of METHODS) {
    const method = renderer[name] as (...parameters: unknown[]) => unknown;
    renderer[name] = (...parameters: unknown[]) => {
      for (const node of parameters) restoreText(node as Text);
      const [node, child] = parameters as [Node, Node | string];
      if (name === 'setValue') templateTexts.set(node, child as string);
      else if (name === 'removeChild') templateNodes.delete(child as Node);
      else if (child instanceof CharacterData) templateNodes.add(child);
      return method.apply(renderer, parameters);
    };
  }
}

function restoreText(text: Text): void {
  const shown = translations.get(text);
  const parent = (shown ?? text)?.parentNode;
  if (parent && mergedParents.delete(parent)) {
    for (const one of [...parent.childNodes]) {
      const other = (originals.get(one) ?? one) as Text;
      restoreText(other);
      if (templateTexts.has(other)) other.data = templateTexts.get(other)!;
    }
  }
  if (!shown) return;
  translations.delete(text);
  originals.delete(shown);
  shown.replaceWith(text);
}
