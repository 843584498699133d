import { controlsIn, FIELD } from '../focus/in-use';
import {
  findAgain,
  moveFocus,
  refuseFocus,
  takePress,
  titleIn,
  lastUsedElement,
} from '../focus/last-used-element';
import {
  enter,
  restoreFocus,
  isAwaiting,
  notifyLoaded,
  notifyClosed,
  notifyOpened,
  isOpen,
  createFinder,
} from '../focus/opened';
import { dialogsInUse, FREE_FOCUS, onDialogs, openDialogs, openMenus } from './layers';

/**
 * Moves the focus into each dialog, menu, panel and page that Ionic opens, and back when it closes.
 * Keeps the Tab key inside dialogs.
 */
export function leadIntoLayers(): void {
  /** The element that has lost its focus a moment ago. */
  let blurred: HTMLElement | undefined;
  document.addEventListener('focusout', ({ target }) => {
    blurred = target as HTMLElement;
    queueMicrotask(() => (blurred = undefined));
  });
  /** Dialogs that the user may leave with the focus only because they are closing. */
  const leaving = new WeakSet<HTMLElement>();
  onDialogs('WillPresent', (dialog) => {
    name(dialog);
    // The same dialog may have been open before.
    if (leaving.delete(dialog)) dialog.classList.remove(FREE_FOCUS);
    // The dialog becomes visible right after this event.
    queueMicrotask(hideCovered);
    if (isNonBlocking(dialog)) {
      // Ionic takes the focus from the page even for a dialog that only shows a message. A modal of
      // this kind can open at any time, also while the user is typing.
      if (!blurred?.matches(FIELD) || dialog.matches('ion-modal.glimpse')) moveFocus(blurred);
      return;
    }
    notifyOpened(dialog);
  });
  onDialogs('DidPresent', (dialog) => {
    // The contents of some dialogs are drawn only after they have opened, and so is their heading.
    name(dialog);
    notifyLoaded(dialog);
    // If the user has opened another dialog meanwhile, Ionic would take the focus back from it.
    const open: HTMLElement[] = openDialogs();
    const above = open.slice(0, open.indexOf(dialog));
    if (above.some((one) => one.contains(document.activeElement)))
      Object.assign(dialog, { keyboardClose: false });
    // Right after this event, Ionic shows the dialog to screen readers, even if another one covers
    // it.
    queueMicrotask(hideCovered);
  });
  onDialogs('WillDismiss', (dialog) => {
    // While the dialog slides away, Ionic would still take the focus from every field that the user
    // presses.
    if (!dialog.classList.contains(FREE_FOCUS)) leaving.add(dialog);
    dialog.classList.add(FREE_FOCUS);
    // When it begins to slide away, Ionic would take the focus from the field in use, wherever that is.
    Object.assign(dialog, { keyboardClose: false });
    hideCovered();
    notifyClosed(dialog);
  });
  // Ionic sends this event before it removes the dialog.
  onDialogs('DidDismiss', (dialog) => {
    queueMicrotask(showPageAgain);
    // After this event, Ionic would move a lost focus back to the dialog's opener, even if another
    // dialog has opened meanwhile.
    if (openDialogs().some((one) => one !== dialog && isAwaiting(one))) void refuseFocus();
  });
  const onMenus = (moment: string, work: (menu: HTMLElement) => void) =>
    document.addEventListener(`ion${moment}`, ({ target }) => work(target as HTMLElement));
  onMenus('WillOpen', (menu) => {
    menu.classList.remove(FREE_FOCUS);
    if (!isNonBlocking(menu)) notifyOpened(menu);
  });
  onMenus('DidOpen', notifyLoaded);
  onMenus('WillClose', (menu) => {
    menu.classList.add(FREE_FOCUS);
    notifyClosed(menu);
    // Ionic also takes the focus from the page beside the menu.
    restoreFocus(findAgain(lastUsedElement()));
  });
  followPages();
  trapFocus();
  keepOneMainPart();
}

/** Whether the dialog or menu has opened by itself and leaves the page usable. */
const isNonBlocking = (layer: Element & { focusTrap?: boolean }): boolean =>
  layer.focusTrap === false;

/**
 * Pages of a stack open and close. The sections' pages lie side by side and stay as the user left
 * them.
 */
function followPages(): void {
  const left = new WeakMap<Element, ReturnType<typeof createFinder>>();
  const onPages = (moment: string, work: (page: HTMLElement) => void) =>
    document.addEventListener(
      `ionView${moment}`,
      ({ target }) => work(target as HTMLElement),
      true,
    );
  onPages('WillLeave', (page) => {
    if (page.contains(lastUsedElement() ?? null)) left.set(page, createFinder(lastUsedElement()));
  });
  onPages('WillEnter', (page) => {
    const isOnStack = page.matches('ion-nav > *');
    if (page.matches('ion-router-outlet > :not(:has(ion-router-outlet))')) {
      const isPressed = takePress();
      const back = isPressed ? undefined : left.get(page);
      enter(page, isPressed, () => back?.() ?? titleIn(page));
    }
    for (let above = page.nextElementSibling; isOnStack && above; above = above.nextElementSibling)
      notifyClosed(above, left.get(page));
    const isOver = isOnStack && page.previousElementSibling && !page.nextElementSibling;
    const isAsked = !isNonBlocking(page.closest('ion-menu') ?? page);
    if (isOver && isAsked && !isOpen(page)) notifyOpened(page);
  });
}

const HEADING = 'h1, h2, h3, ion-title, .alert-message';
/** The headings that dialogs are named by. */
const names = new WeakMap<Element, Element>();

/**
 * Names a dialog or popover that has no name by its heading or its message. Also removes Ionic's mark
 * for modal dialogs: Safari's screen reader would be silent about all messages outside them.
 */
function name(layer: HTMLElement): void {
  for (const root of [layer, layer.shadowRoot]) {
    for (const part of root?.querySelectorAll('[aria-modal]') ?? []) part.ariaModal = null;
  }
  layer.ariaModal = null;
  const dialog = (layer.shadowRoot ?? layer).querySelector('[role$=dialog]') ?? layer;
  if (!dialog.role) dialog.role = 'dialog';
  const hasOwn = dialog.ariaLabel || dialog.hasAttribute('aria-labelledby');
  const heading = hasOwn ? names.get(layer) : layer.querySelector(HEADING);
  const text = heading?.textContent.trim();
  if (!heading || !text) return;
  names.set(layer, heading);
  dialog.ariaLabel = text;
}

/**
 * Hides everything under a dialog from screen readers: lower dialogs, the side menu and the bars
 * around the page. Ionic hides only the page.
 */
function hideCovered(): void {
  let cover: HTMLElement | undefined;
  for (const dialog of dialogsInUse()) {
    // The user may have changed the title of what is open.
    name(dialog);
    dialog.ariaHidden = cover ? 'true' : null;
    // While a message about loading fades, the user may already be in the dialog that has loaded.
    const isFree = isNonBlocking(dialog) || dialog.matches(`.${FREE_FOCUS}, ion-loading`);
    if (!isFree) cover ??= dialog;
  }
  for (const part of document.querySelectorAll('.skip, app-signed-in-frame > *'))
    part.ariaHidden = cover && !part.contains(cover) ? 'true' : null;
}

/**
 * Ionic hides the page from screen readers while a dialog is open. It forgets to undo this if a
 * dialog closes while another one opens or closes.
 */
function showPageAgain(): void {
  if (openDialogs().length) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}

/**
 * Ionic marks each scroll area as the main part of the page. This removes the mark from areas inside
 * others, because screen readers would announce a main part twice.
 */
function keepOneMainPart(): void {
  const changes = new MutationObserver((records) => {
    for (const { target } of records)
      if ((target as Element).matches('ion-content ion-content[role]'))
        (target as Element).removeAttribute('role');
  });
  changes.observe(document.body, { subtree: true, attributeFilter: ['role'] });
}

/**
 * Moves the focus from the last control of a dialog or menu to its first. Ionic does this, too, but
 * if a dialog contains a stack of pages, it tries a control of a lower page and loses the focus, and
 * in a menu it leaves out the links.
 */
function trapFocus(): void {
  let isBackwards = false;
  const keepOut = ({ key, shiftKey }: KeyboardEvent) => {
    isBackwards = shiftKey;
    const [dialog, ...others] = openDialogs();
    if (key !== 'Tab' || !dialog?.contains(document.activeElement)) return;
    // Otherwise the focus would briefly move to the page behind, and scroll it to its end.
    const behind = [...document.querySelectorAll<HTMLElement>('ion-router-outlet'), ...others];
    for (const one of behind) one.inert = true;
    setTimeout(() => behind.forEach((one) => (one.inert = false)));
  };
  document.addEventListener('keydown', keepOut, true);
  const hold = (event: Event) => {
    const [layer] = [...openDialogs(), ...openMenus()];
    const focused = document.activeElement;
    const isFree = layer?.classList.contains(FREE_FOCUS) || focused?.closest('ion-toast');
    if (!layer || isFree || layer.contains(focused)) return;
    // Ionic would focus the last control even if that is hidden, which does nothing.
    event.stopImmediatePropagation();
    moveFocus(controlsIn(layer).at(isBackwards ? -1 : 0));
  };
  document.addEventListener('focus', hold, true);
}
