let isLetGo = false;

// When the app reloads the page itself, the browser must not ask whether to leave. Other listeners
// still save unsaved work, but can't cause that question. Listeners run in the order in which they
// were added, so this one must be added first.
const letGo = (event: Event) => {
  if (isLetGo) event.preventDefault = () => undefined;
};
addEventListener('beforeunload', letGo, { capture: true });

/**
 * Reloads the page, which clears the app's memory. The promise never resolves, so callers stop
 * there.
 */
export const pageLoad = {
  /** Opens a path of the app, or reloads the current address. */
  anew(path?: string): Promise<unknown> {
    isLetGo = true;
    if (path) location.assign(new URL(`.${path}`, document.baseURI));
    else location.reload();
    return new Promise(() => undefined);
  },
};
