import { DestroyRef, ElementRef, inject } from '@angular/core';

interface Editor {
  place: HTMLElement;
  leave: () => Promise<boolean>;
}

/** Editors in the pages of items whose text is lost when the page closes. */
const editors = new Set<Editor>();

/**
 * Registers the calling editor, so that it is asked before the item around it closes. `leave` asks
 * the user about unsaved changes, and resolves to false if they stay.
 */
export function askBeforeItemCloses(leave: () => Promise<boolean>): void {
  const editor = { place: inject(ElementRef).nativeElement as HTMLElement, leave };
  editors.add(editor);
  inject(DestroyRef).onDestroy(() => editors.delete(editor));
}

/** Asks about unsaved changes in the items within an element. Resolves to false if the user stays. */
export async function leaveEditors(items: Element): Promise<boolean> {
  for (const editor of [...editors]) {
    if (!items.contains(editor.place)) continue;
    if (!(await editor.leave())) return false;
    // The closed editor stays in the page until the next update, and must not be asked again.
    editors.delete(editor);
  }
  return true;
}
