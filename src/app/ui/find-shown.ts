/**
 * The elements of that selector that can be seen. Pages live on under others, so that headers and
 * their buttons exist several times.
 */
export function findShown(selector: string): HTMLElement[] {
  return [...document.querySelectorAll<HTMLElement>(selector)].filter(
    (element) => element.checkVisibility() && !element.closest('.ion-page-hidden'),
  );
}

/** The field that the user types in: what opens by itself must not take the focus from it. */
export function fieldInUse(): HTMLElement | undefined {
  const focused = document.activeElement as HTMLElement | null;
  return focused?.matches('input, textarea, [contenteditable="true"]') ? focused : undefined;
}
