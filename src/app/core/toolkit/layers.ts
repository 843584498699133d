/** What the toolkit lays over the page, as its events call it. */
const KINDS = {
  Modal: 'ion-modal',
  Popover: 'ion-popover',
  Alert: 'ion-alert',
  ActionSheet: 'ion-action-sheet',
  Loading: 'ion-loading',
};
const TAGS = Object.values(KINDS);

export const DIALOGS = TAGS.join();

/** Dialogs and menus, in which pages can lie. */
export const LAYERS = `${DIALOGS},ion-menu`;

export interface Dialog extends HTMLElement {
  backdropDismiss: boolean;
  /** A function may ask the user first. */
  canDismiss?: unknown;
  dismiss(data?: unknown, role?: string): Promise<boolean>;
}

/** What lies over the page, from the top down; what only shows itself for a moment holds nobody. */
export function openDialogs(): Dialog[] {
  const open = document.querySelectorAll<Dialog>(
    TAGS.map((name) => `${name}:not(.overlay-hidden, .glimpse)`).join(),
  );
  return [...open].sort((one, other) => +other.style.zIndex - +one.style.zIndex);
}

/** The open dialogs without those that are closing: the toolkit takes presses from them. */
export const dialogsInUse = (): Dialog[] =>
  openDialogs().filter(({ style }) => style.pointerEvents !== 'none');

/** With it, a dialog lets the page have the focus. */
export const FREE_FOCUS = 'ion-disable-focus-trap';

/** Tells of each dialog that opens or closes. */
export function onDialogs(
  moment: 'WillPresent' | 'DidPresent' | 'WillDismiss' | 'DidDismiss',
  work: (dialog: HTMLElement) => void,
  page: Document = document,
): void {
  for (const kind of Object.keys(KINDS)) {
    page.addEventListener(`ion${kind}${moment}`, ({ target }) => work(target as HTMLElement));
  }
}
