import { signal } from '@angular/core';
import { findInFront } from '../core/focus/in-use';

/** CSS classes of the stacks on which sections open pages, over their list or beside it. */
export type StackName =
  'newsfeedNav' | 'rightFolderNav' | 'rightSideNav' | 'rightSideNavFave' | 'rightSideNavCom';

/** Returns the stack in view, if there is one: a section that was left may still be in the page. */
export function detailStack(name: StackName): HTMLIonNavElement | undefined {
  const selector = `ion-nav.${name}`;
  const [shown] = findInFront(selector) as HTMLIonNavElement[];
  return shown ?? document.querySelector<HTMLIonNavElement>(selector) ?? undefined;
}

/**
 * Closes the last page on a stack, or all of them. A column that slides out with its page does this
 * itself, and cancels the event.
 */
export function leaveStack(
  stack: HTMLIonNavElement | null | undefined,
  method: 'pop' | 'popToRoot',
): void {
  const isFree = stack?.dispatchEvent(new CustomEvent(LEAVING, { cancelable: true }));
  if (!stack || !isFree) return;
  if (method === 'pop') void pop(stack);
  else void stack.popToRoot({ animated: false });
}

/** How many pages of a stack are closing. They are still in the page until they have gone. */
export const closingPages = (stack: HTMLIonNavElement | null): number =>
  closing().filter((one) => one === stack).length;

/** One entry for each closing page: its stack. */
const closing = signal<readonly HTMLIonNavElement[]>([]);

async function pop(stack: HTMLIonNavElement): Promise<void> {
  closing.update((stacks) => [...stacks, stack]);
  try {
    await stack.pop();
  } finally {
    closing.update((stacks) => stacks.filter((_one, index) => index !== stacks.indexOf(stack)));
  }
}

export const LEAVING = 'detailLeaving';
