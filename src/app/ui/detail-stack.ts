import { findShown } from './find-shown';

/** The stacks on which sections open things, over their list or beside it, by their style classes. */
export type StackName =
  'newsfeedNav' | 'rightFolderNav' | 'rightSideNav' | 'rightSideNavFave' | 'rightSideNavCom';

/** A section that was left lives on under the others: the stack in view comes first. */
export function detailStack(name: StackName): HTMLIonNavElement | undefined {
  const selector = `ion-nav.${name}`;
  const [shown] = findShown(selector) as HTMLIonNavElement[];
  return shown ?? document.querySelector<HTMLIonNavElement>(selector) ?? undefined;
}
