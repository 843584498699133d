/**
 * Translates the page as Chrome does, and goes on with texts that change later. The words stay the
 * same, so that tests can find them. Run it in the page.
 */
export function translateLikeChrome(): void {
  const translations = new WeakSet<Node>();
  const translate = (text: Node) => {
    const { parentElement } = text;
    if (translations.has(text) || !text.textContent?.trim()) return;
    if (!parentElement || parentElement.closest('[translate="no"], script, style, svg')) return;
    const translation = document.createElement('font');
    translation.append(text.textContent);
    translations.add(translation.childNodes[0]);
    parentElement.replaceChild(translation, text);
  };
  const translateAll = () => {
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const texts: Node[] = [];
    while (walker.nextNode()) texts.push(walker.currentNode);
    texts.forEach(translate);
  };
  translateAll();
  const whatChanges = { childList: true, characterData: true, subtree: true };
  new MutationObserver(() => setTimeout(translateAll, 100)).observe(document.body, whatChanges);
}
