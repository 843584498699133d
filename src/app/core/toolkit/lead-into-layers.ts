import { controlsIn, FIELD } from '../focus/in-use';
import { goOn } from '../focus/kept-focus';
import { entryOf, findAgain, isFocusLost, lead, readersPlace } from '../focus/reader';
import { onDialogs, openDialogs } from './layers';

/** With it, a dialog lets the page have the focus. */
const FREE_FOCUS = 'ion-disable-focus-trap';

/** Where the reader was when a dialog or menu opened. */
const openers = new WeakMap<Element, () => HTMLElement | undefined>();

/**
 * Leads the reader into each dialog, menu and panel, keeps the keys in there, and leads back to what has
 * opened it as soon as it leaves.
 */
export function leadIntoLayers(): void {
  onDialogs('WillPresent', (dialog) => {
    openers.set(dialog, findAgain(readersPlace()));
    // Some are shown again.
    if (!isPassing(dialog)) dialog.classList.remove(FREE_FOCUS);
    name(dialog);
    // The toolkit takes the focus from the page also for what only shows itself.
    const place = readersPlace();
    if (isPassing(dialog) && !place?.matches(FIELD)) lead(place);
  });
  onDialogs('DidPresent', (dialog) => {
    // What is drawn only when it stands there has its heading late.
    name(dialog);
    enter(dialog);
  });
  onDialogs('WillDismiss', (dialog) => {
    // While it slides away, the toolkit would still take the focus from every field that is pressed.
    dialog.classList.add(FREE_FOCUS);
    leave(dialog);
  });
  // The dialog itself goes only after it has said so.
  onDialogs('DidDismiss', (dialog) =>
    queueMicrotask(() => {
      givePageBack();
      leave(dialog);
    }),
  );
  document.addEventListener('ionWillOpen', ({ target }) => {
    const place = readersPlace();
    // Whoever typed has opened nothing.
    openers.set(target as Element, findAgain(place?.matches(FIELD) ? undefined : place));
  });
  document.addEventListener('ionDidOpen', ({ target }) => enter(target as Element));
  // The page is in use again, and the menu holds the focus no more, right after that.
  document.addEventListener('ionDidClose', ({ target }) =>
    setTimeout(() => leave(target as Element)),
  );
  holdKeys();
}

/** Opened by itself, and in nobody's way. */
const isPassing = (layer: Element & { focusTrap?: boolean }): boolean => layer.focusTrap === false;

function enter(layer: Element): void {
  if (isPassing(layer)) return;
  // Whoever types goes on typing beside a panel that has opened by itself.
  if (isFocusLost() || document.activeElement === layer) lead(entryOf(layer));
}

function leave(layer: Element): void {
  const hasFocus = isFocusLost() || layer.contains(document.activeElement);
  if (!hasFocus) return;
  lead(openers.get(layer)?.());
  // That may have gone meanwhile.
  goOn();
}

/** A dialog or popover without a name of its own is called by its heading, or by what it says. */
function name(layer: HTMLElement): void {
  const dialog = (layer.shadowRoot ?? layer).querySelector('[role$=dialog]') ?? layer;
  if (!dialog.role) dialog.role = 'dialog';
  if (dialog.ariaLabel || dialog.hasAttribute('aria-labelledby')) return;
  const heading = layer.querySelector('h1, h2, h3, ion-title, .alert-message')?.textContent?.trim();
  if (heading) dialog.ariaLabel = heading;
}

/**
 * The toolkit hides the page from screen readers, and forgets to end it where one dialog leaves while
 * another one leaves or comes.
 */
function givePageBack(): void {
  if (openDialogs().length) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}

/**
 * From a dialog's last control back to its first one. The toolkit does so, too, but where pages are
 * stacked in the dialog it tries a control of one below, and lets the focus out.
 */
function holdKeys(): void {
  let isBackwards = false;
  document.addEventListener('keydown', ({ shiftKey }) => (isBackwards = shiftKey), true);
  document.addEventListener('focusin', () => {
    const [dialog] = openDialogs();
    const focused = document.activeElement;
    const isFree = dialog?.classList.contains(FREE_FOCUS) || focused?.closest('ion-toast');
    if (!dialog || isFree || dialog.contains(focused)) return;
    lead(controlsIn(dialog).at(isBackwards ? -1 : 0));
  });
}
