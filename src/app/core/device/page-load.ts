import { safeLocalStorage } from './safe-local-storage';

let isReloading = false;

// When the app reloads the page itself, the browser must not ask whether to leave. Other listeners
// still save unsaved work, but can't cause that question. Listeners run in the order in which they
// were added, so this one must be added first.
const controlLeavePrompt = (event: BeforeUnloadEvent) => {
  if (isReloading) event.preventDefault = () => undefined;
  // Chrome before 119 asks only if `returnValue` is set. Events from the app itself need no question.
  else if (event.isTrusted) event.preventDefault = () => (event.returnValue = true);
};
addEventListener('beforeunload', controlLeavePrompt, { capture: true });

/**
 * Reloads the page, which clears the app's memory. The promise never resolves, so callers stop
 * there.
 */
export const pageLoad = {
  /** Opens a path of the app, or reloads the current address. */
  reload(path?: string): Promise<unknown> {
    isReloading = true;
    if (path) location.assign(new URL(`.${path}`, document.baseURI));
    else location.reload();
    return new Promise(() => undefined);
  },
};

class ReloadCheck extends Event {}

/** Whether the app can reload the page without asking, because nothing would stop or be lost. */
export const canReload = (): boolean =>
  dispatchEvent(new ReloadCheck('beforeunload', { cancelable: true }));

/**
 * Lets the browser ask before the page closes with work that is kept on the device and comes back
 * by itself. The app needn't ask before it reloads the page.
 */
export function holdKeptWork(event: Event): void {
  if (!(event instanceof ReloadCheck)) event.preventDefault();
}

type Work = IDBTransaction | Worker | HTMLIFrameElement;
const running = new Set<Work>();
let isAsleep = false;
let wasCutOff = false;

/**
 * Ends a database transaction, or a worker or frame that has some, if the browser puts the page to
 * sleep. Otherwise a page that the user has left could block the database for all others. Returns a
 * function to call when the work is done; transactions call it themselves.
 */
export function endWithPage(work: Work): () => void {
  const done = () => void running.delete(work);
  running.add(work);
  for (const end of ['complete', 'abort']) work.addEventListener(end, done);
  if (isAsleep) endAll();
  return done;
}

/** Whether work was ended because the browser puts the page to sleep. */
export const isCutOff = (): boolean => wasCutOff;

function endAll(): void {
  for (const work of running) {
    wasCutOff = true;
    try {
      if ('terminate' in work) work.terminate();
      else if ('remove' in work) work.remove();
      else work.abort();
    } catch {
      // The transaction has just ended.
    }
  }
}

const SIGN_OUT = 'last sign-out';
const lastSignOut = () => safeLocalStorage.read(SIGN_OUT);
const before = lastSignOut();

/** Call this at each sign-out, so that no page in the browser's memory shows the user again. */
export const noteSignOut = (): void => safeLocalStorage.write(SIGN_OUT, String(Date.now()));

/** Whether somebody has signed out in this browser since the page was loaded. */
export const isSignedOut = (): boolean => lastSignOut() !== before;

// Browsers keep a page that the user leaves in their memory, and show it again after "Back".
addEventListener('pagehide', ({ persisted }) => {
  isAsleep = persisted;
  if (isAsleep) endAll();
});
// Safari also keeps pages that are left while they load, but sends them no `pagehide`. After a press,
// the page may still have work to store, or the browser may ask whether to leave it.
addEventListener('beforeunload', (event) => {
  const isUntouched = navigator.userActivation?.hasBeenActive === false;
  if (document.readyState === 'complete' || !isUntouched || event instanceof ReloadCheck) return;
  isAsleep = true;
  endAll();
  // The page stays if the next one doesn't come. Browsers stop the clock of pages that were left.
  setTimeout(wake, 3000);
});
addEventListener('pageshow', ({ persisted }) => {
  // Its user has signed out, or its work with the database was cut off.
  const isStale = isReloading || wasCutOff || isSignedOut();
  if (persisted && isStale) void pageLoad.reload();
  wake();
});

function wake(): void {
  isAsleep = wasCutOff = false;
}
