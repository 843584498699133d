import { findInFront } from '../core/focus/in-use';

/** The stacks on which sections open things, over their list or beside it, by their style classes. */
export type StackName =
  'newsfeedNav' | 'rightFolderNav' | 'rightSideNav' | 'rightSideNavFave' | 'rightSideNavCom';

/** A section that was left lives on under the others: the stack in view comes first. */
export function detailStack(name: StackName): HTMLIonNavElement | undefined {
  const selector = `ion-nav.${name}`;
  const [shown] = findInFront(selector) as HTMLIonNavElement[];
  return shown ?? document.querySelector<HTMLIonNavElement>(selector) ?? undefined;
}

/**
 * Takes back what lies on a stack: the last page, or all of them. A column that is to be seen leaving
 * with its page does it itself, and prevents the event's default.
 */
export function leaveStack(
  stack: HTMLIonNavElement | null | undefined,
  way: 'pop' | 'popToRoot',
): void {
  const isFree = stack?.dispatchEvent(new CustomEvent(LEAVING, { cancelable: true }));
  if (!isFree) return;
  if (way === 'pop') void stack?.pop();
  else void stack?.popToRoot({ animated: false });
}

export const LEAVING = 'detailLeaving';
