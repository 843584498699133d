import 'fake-indexeddb/auto';

// The test files share one browser, and one page.
localStorage.clear();
document.body.replaceChildren();

// The test browser knows no media queries: none fits.
window.matchMedia ??= (media) => ({ media, matches: false }) as MediaQueryList;

// Nobody serves the icons here: they stay empty where a test brings none itself.
const ask = globalThis.fetch;
globalThis.fetch = async (address, init) =>
  String(address).endsWith('/icons.svg')
    ? new Response('<svg xmlns="http://www.w3.org/2000/svg" />')
    : ask(address, init);

// The tests' page has no layout, so everything in it counts as seen.
Element.prototype.checkVisibility ??= () => true;
