import { controlsIn, FIELD } from '../focus/in-use';
import { enter, goOn, hasArrived, hasClosed, hasOpened, isOpen, wayBackTo } from '../focus/opened';
import { findAgain, lead, readersPlace, takePress, titleIn } from '../focus/reader';
import { FREE_FOCUS, onDialogs, openDialogs } from './layers';

/** Tells of each dialog, menu, panel and page that the toolkit opens and closes, and keeps the keys in there. */
export function leadIntoLayers(): void {
  onDialogs('WillPresent', (dialog) => {
    name(dialog);
    if (isPassing(dialog)) {
      // The toolkit takes the focus from the page also for what only shows itself.
      const place = readersPlace();
      if (!place?.matches(FIELD)) lead(place);
      return;
    }
    // Some are shown again.
    dialog.classList.remove(FREE_FOCUS);
    hasOpened(dialog);
  });
  onDialogs('DidPresent', (dialog) => {
    // What is drawn only when it stands there has its heading late.
    name(dialog);
    hasArrived(dialog);
  });
  onDialogs('WillDismiss', (dialog) => {
    // While it slides away, the toolkit would still take the focus from every field that is pressed.
    dialog.classList.add(FREE_FOCUS);
    hasClosed(dialog);
  });
  // The dialog itself goes only after it has said so.
  onDialogs('DidDismiss', () => queueMicrotask(givePageBack));
  const onMenus = (moment: string, work: (menu: HTMLElement) => void) =>
    document.addEventListener(`ion${moment}`, ({ target }) => work(target as HTMLElement));
  onMenus('WillOpen', (menu) => isPassing(menu) || hasOpened(menu));
  onMenus('DidOpen', hasArrived);
  onMenus('WillClose', (menu) => {
    hasClosed(menu);
    // The toolkit takes the focus also from the page beside it.
    goOn(findAgain(readersPlace()));
  });
  followPages();
  holdKeys();
}

/** Opened by itself, and in nobody's way. */
const isPassing = (layer: Element & { focusTrap?: boolean }): boolean => layer.focusTrap === false;

/** Pages on a stack open and close; those of the sections lie side by side, each as it was left. */
function followPages(): void {
  const left = new WeakMap<Element, ReturnType<typeof wayBackTo>>();
  const onPages = (moment: string, work: (page: HTMLElement) => void) =>
    document.addEventListener(
      `ionView${moment}`,
      ({ target }) => work(target as HTMLElement),
      true,
    );
  onPages('WillLeave', (page) => {
    if (page.contains(readersPlace() ?? null)) left.set(page, wayBackTo(readersPlace()));
  });
  onPages('WillEnter', (page) => {
    const isOnStack = page.matches('ion-nav > *');
    if (page.matches('ion-router-outlet > :not(:has(ion-router-outlet))')) {
      const isPressed = takePress();
      const back = isPressed ? undefined : left.get(page);
      enter(page, isPressed, () => back?.() ?? titleIn(page));
    }
    for (let above = page.nextElementSibling; isOnStack && above; above = above.nextElementSibling)
      hasClosed(above);
    const isOver = isOnStack && page.previousElementSibling && !page.nextElementSibling;
    const isAsked = !isPassing(page.closest('ion-menu') ?? page);
    if (isOver && isAsked && !isOpen(page)) hasOpened(page);
  });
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
  const keepOut = ({ key, shiftKey }: KeyboardEvent) => {
    isBackwards = shiftKey;
    const [dialog, ...others] = openDialogs();
    if (key !== 'Tab' || !dialog?.contains(document.activeElement)) return;
    // On its way round the focus would come by the page behind, and scroll it to its end.
    const behind = [...document.querySelectorAll<HTMLElement>('ion-router-outlet'), ...others];
    for (const one of behind) one.inert = true;
    setTimeout(() => behind.forEach((one) => (one.inert = false)));
  };
  document.addEventListener('keydown', keepOut, true);
  const hold = (event: Event) => {
    const [dialog] = openDialogs();
    const focused = document.activeElement;
    const isFree = dialog?.classList.contains(FREE_FOCUS) || focused?.closest('ion-toast');
    if (!dialog || isFree || dialog.contains(focused)) return;
    // The toolkit would lead to the last one also where that is hidden, and so nowhere.
    event.stopImmediatePropagation();
    lead(controlsIn(dialog).at(isBackwards ? -1 : 0));
  };
  document.addEventListener('focus', hold, true);
}
