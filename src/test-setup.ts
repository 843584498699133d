import 'fake-indexeddb/auto';
import { beforeAll, vi } from 'vitest';
// These listen as long as the page exists, so load them before any test.
import './app/core/device/page-load';
import './app/core/pause';

// All test files share one browser page, its clock and its globals.
vi.useRealTimers();
vi.unstubAllGlobals();
localStorage.clear();
document.body.replaceChildren();
// An earlier test file may have pressed the screen without letting go.
dispatchEvent(new Event('pointerup'));

// Remove the listeners that the file's tests have added to the page.
beforeAll(() => {
  const cleanups = [window, document].map((target: EventTarget) => {
    const { addEventListener } = target;
    const added: Parameters<typeof addEventListener>[] = [];
    target.addEventListener = (...listener) => {
      added.push(listener);
      addEventListener.apply(target, listener);
    };
    return () => {
      target.addEventListener = addEventListener;
      for (const [type, listener, options] of added) {
        target.removeEventListener(type, listener, options);
      }
    };
  });
  return () => cleanups.forEach((cleanUp) => cleanUp());
});

// The test browser has no media queries, so none matches.
window.matchMedia ??= (media) =>
  Object.assign(new EventTarget(), { media, matches: false }) as MediaQueryList;

// No server provides the icons here, so they are empty unless a test provides them.
const ask = globalThis.fetch;
globalThis.fetch = async (address, init) =>
  String(address).endsWith('/icons.svg')
    ? new Response('<svg xmlns="http://www.w3.org/2000/svg" />')
    : ask(address, init);

// The test page has no layout, so nothing scrolls and every element counts as visible. An earlier
// test file may have changed that.
Element.prototype.scrollIntoView = () => undefined;
Reflect.deleteProperty(HTMLElement.prototype, 'checkVisibility');
Element.prototype.checkVisibility = () => true;
