import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { beforeAll, vi } from 'vitest';
// These listen as long as the page exists, so load them before any test.
import './app/core/device/page-load';
import './app/core/timing';

// All test files run one after another in the same simulated browser page. Undo what earlier ones
// have changed there: the clock, global variables, stored data, the address and the contents.
vi.useRealTimers();
vi.unstubAllGlobals();
indexedDB = new IDBFactory();
localStorage.clear();
sessionStorage.clear();
for (const cookie of document.cookie.split(';')) document.cookie = `${cookie}; max-age=0`;
history.replaceState(null, '', '/');
document.documentElement.removeAttribute('class');
document.body.replaceChildren();
// An earlier test file may have pressed the screen without letting go.
dispatchEvent(new Event('pointerup'));

// Remove the event listeners and timers that the tests of this file leave behind. Otherwise they
// would go on during the tests of the next file.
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
  const { setTimeout } = globalThis;
  const timers: ReturnType<typeof setTimeout>[] = [];
  globalThis.setTimeout = Object.assign((...timer: Parameters<typeof setTimeout>) => {
    const id = setTimeout(...timer);
    timers.push(id);
    return id;
  }, setTimeout);
  return () => {
    cleanups.forEach((cleanUp) => cleanUp());
    globalThis.setTimeout = setTimeout;
    timers.forEach(clearTimeout);
  };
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
