import type { EnvironmentProviders, Renderer2 } from '@angular/core';
import { provideGuard } from './renderers';

/**
 * Lets templates change a page that the browser translates. Chrome puts a `<font>` with the
 * translation in place of each text, so the text that a template changes is no longer on the page.
 * Here it returns to its place first, and Chrome then translates it again.
 */
export function provideTranslatedTexts(): EnvironmentProviders {
  new MutationObserver(noteReplaced).observe(document.body, { childList: true, subtree: true });
  return provideGuard(returnTexts);
}

/** For each text that was replaced, what is in its place. */
const replacements = new WeakMap<Node, ChildNode>();
const translations = new WeakSet<Node>();

function noteReplaced(records: readonly MutationRecord[]): void {
  for (const { addedNodes, removedNodes, previousSibling, nextSibling } of records) {
    for (const node of addedNodes) replacements.delete(node);
    for (const node of removedNodes) {
      // "Show original" may put a new text in place of the translation.
      if (translations.has(node) && addedNodes[0])
        replacements.set(node, addedNodes[0] as ChildNode);
      if (!(node instanceof Text)) continue;
      const isNew = (near: Node | null) => near?.nodeName === 'FONT' && !translations.has(near);
      const translation = [...addedNodes, previousSibling, nextSibling].find(isNew);
      if (!translation) continue;
      translations.add(translation);
      replacements.set(node, translation as ChildNode);
    }
  }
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
  for (const name of METHODS) {
    const method = renderer[name] as (...parameters: unknown[]) => unknown;
    renderer[name] = (...parameters: unknown[]) => {
      for (const node of parameters) returnText(node as Text);
      return method.apply(renderer, parameters);
    };
  }
}

function returnText(text: Text): void {
  let shown = replacements.get(text);
  while (shown && !shown.parentNode) shown = replacements.get(shown);
  if (!shown) return;
  replacements.delete(text);
  shown.replaceWith(text);
}
