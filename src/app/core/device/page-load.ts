let isLetGo = false;

// Unsaved work is still written down, but the browser asks nothing: its owner has left. The listeners run in
// the order in which they were added, so this one is added before any that would have the browser ask.
const letGo = (event: Event) => {
  if (isLetGo) event.preventDefault = () => undefined;
};
addEventListener('beforeunload', letGo, { capture: true });

/** Ends the page, which begins anew with an empty memory. What waits for that never goes on. */
export const pageLoad = {
  /** At an address of the app, or else where it stands. */
  anew(path?: string): Promise<unknown> {
    isLetGo = true;
    if (path) location.assign(new URL(`.${path}`, document.baseURI));
    else location.reload();
    return new Promise(() => undefined);
  },
};
