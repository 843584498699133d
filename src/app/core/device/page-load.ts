/** Ends the page, which begins anew with an empty memory. What waits for that never goes on. */
export const pageLoad = {
  /** At an address of the app, or else where it stands. */
  anew(path?: string): Promise<unknown> {
    // Unsaved work is written down as ever, but holds nothing back: its owner has left.
    const letGo = (event: Event) => (event.preventDefault = () => undefined);
    addEventListener('beforeunload', letGo, { capture: true });
    if (path) location.assign(new URL(`.${path}`, document.baseURI));
    else location.reload();
    return new Promise(() => undefined);
  },
};
