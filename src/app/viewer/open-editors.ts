import { DestroyRef, ElementRef, inject } from '@angular/core';

interface Editor {
  place: HTMLElement;
  leave: () => Promise<boolean>;
}

/** Editors in the pages of items whose text is lost when the page closes. */
const editors = new Set<Editor>();

/**
 * Lets the calling editor ask about unsaved changes before the item around it closes. `leave`
 * closes the editor, or resolves to false if the user stays.
 */
export function askBeforeItemCloses(leave: () => Promise<boolean>): void {
  const editor = { place: inject(ElementRef).nativeElement as HTMLElement, leave };
  editors.add(editor);
  inject(DestroyRef).onDestroy(() => editors.delete(editor));
}

/** Asks about unsaved changes in the items within an element. Resolves to false if the user stays. */
export async function leaveEditors(items: Element): Promise<boolean> {
  for (const { place, leave } of [...editors]) {
    if (items.contains(place) && !(await leave())) return false;
  }
  return true;
}
