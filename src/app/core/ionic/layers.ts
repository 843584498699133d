/** Everything that Ionic shows over the page, by the names in its events. */
const KINDS = {
  Modal: 'ion-modal',
  Popover: 'ion-popover',
  Alert: 'ion-alert',
  ActionSheet: 'ion-action-sheet',
  Loading: 'ion-loading',
};
const TAGS = Object.values(KINDS);

export const DIALOGS = TAGS.join();

/** Dialogs and menus, which can contain pages. */
export const LAYERS = `${DIALOGS},ion-menu`;

export interface Dialog extends HTMLElement {
  backdropDismiss: boolean;
  /** Can be a function that asks the user first. */
  canDismiss?: unknown;
  dismiss(data?: unknown, role?: string): Promise<boolean>;
}

export interface Menu extends HTMLElement {
  close(): Promise<boolean>;
  isOpen(): Promise<boolean>;
}

/**
 * Returns the open dialogs, the topmost first, without short messages that leave the page usable.
 */
export function openDialogs(): Dialog[] {
  const open = document.querySelectorAll<Dialog>(
    TAGS.map((name) => `${name}:not(.overlay-hidden, .glimpse)`).join(),
  );
  return [...open].sort((one, other) => +other.style.zIndex - +one.style.zIndex);
}

/** Returns the open dialogs without those that are closing, in which Ionic ignores presses. */
export const dialogsInUse = (): Dialog[] =>
  openDialogs().filter(({ style }) => style.pointerEvents !== 'none');

/**
 * Returns the open menus that cover the page. On wide screens they are beside it, and count as part
 * of it.
 */
export function openMenus(): Menu[] {
  const isOverPage = !!document.querySelector('.menu-content-open');
  return isOverPage ? [...document.querySelectorAll<Menu>('ion-menu.show-menu')] : [];
}

/**
 * Returns whether a dialog covers the page. Menus of an item don't count, because they close when
 * something is chosen in them.
 */
export const isUnderDialog = (): boolean =>
  !!document.querySelector('ion-modal:not(.overlay-hidden, .glimpse, .interactionModal)');

/** Class that lets the user leave a dialog with the focus. */
export const FREE_FOCUS = 'ion-disable-focus-trap';

/** Calls `work` for each dialog that opens or closes. */
export function onDialogs(
  moment: 'WillPresent' | 'DidPresent' | 'WillDismiss' | 'DidDismiss',
  work: (dialog: HTMLElement) => void,
  page: Document = document,
): void {
  for (const kind of Object.keys(KINDS)) {
    page.addEventListener(`ion${kind}${moment}`, ({ target }) => work(target as HTMLElement));
  }
}
