import 'fake-indexeddb/auto';
import { vi } from 'vitest';

// All test files share one browser page, and its clock.
vi.useRealTimers();
localStorage.clear();
document.body.replaceChildren();
// An earlier test file may have pressed the screen without letting go.
dispatchEvent(new Event('pointerup'));

// The test browser has no media queries, so none matches.
window.matchMedia ??= (media) =>
  Object.assign(new EventTarget(), { media, matches: false }) as MediaQueryList;

// No server provides the icons here, so they are empty unless a test provides them.
const ask = globalThis.fetch;
globalThis.fetch = async (address, init) =>
  String(address).endsWith('/icons.svg')
    ? new Response('<svg xmlns="http://www.w3.org/2000/svg" />')
    : ask(address, init);

// The test page has no layout, so every element counts as visible. An earlier test file may have
// changed that.
Reflect.deleteProperty(HTMLElement.prototype, 'checkVisibility');
Element.prototype.checkVisibility = () => true;
