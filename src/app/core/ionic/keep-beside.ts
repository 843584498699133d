import { FREE_FOCUS, openDialogs } from './layers';

/** Position and size of a box on the page; px. */
export interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Space to leave free at the window's edges; px. */
const EDGE = 8;
/** After the window changes, lists need this time to draw again; ms. */
const REDRAW_TIME_MS = 500;

/**
 * Keeps a popover beside its button when the window changes, for example when a phone is turned:
 * Ionic places it only once. Closes the popover when the button disappears, its panel closes or a
 * dialog covers it.
 */
export function keepBeside(
  popover: HTMLIonPopoverElement,
  opener: () => EventTarget | null | undefined,
): void {
  let button: Element | undefined;
  const parts = () => {
    const [content, arrow] = ['content', 'arrow'].map(
      (name) => popover.shadowRoot?.querySelector<HTMLElement>(`.popover-${name}`) ?? undefined,
    );
    return { content, arrow };
  };
  let before: { content: Box; anchor: Box } | undefined;

  const note = (): void => {
    const pressed = opener();
    // The user may have pressed a part of the button that is drawn again later.
    button =
      pressed instanceof Element
        ? (pressed.closest('button, a, [role="button"]') ?? pressed)
        : undefined;
    const content = parts().content?.getBoundingClientRect();
    before = content && { content, anchor: anchorOf(button) };
    addEventListener('resize', resized);
  };
  let settling: ReturnType<typeof setTimeout> | undefined;
  const resized = (): void => {
    follow();
    clearTimeout(settling);
    settling = setTimeout(follow, REDRAW_TIME_MS);
  };
  const follow = (): void => {
    const { content, arrow } = parts();
    if (!content || !before) return;
    const anchor = anchorOf(button);
    if (button && !anchor.width) {
      void popover.dismiss();
      return;
    }
    content.style.translate = '';
    const now = content.getBoundingClientRect();
    const position = placeBeside(before, anchor, now, { width: innerWidth, height: innerHeight });
    const shift = `${position.left - now.left}px ${position.top - now.top}px`;
    for (const part of [content, arrow]) if (part) part.style.translate = shift;
  };

  const closeWithPanel = ({ target }: Event): void => {
    if ((target as Element).contains(opener() as Element | null)) void popover.dismiss();
  };

  // A dialog that opens after a press in the popover belongs to it.
  let isUsed = false;
  popover.addEventListener('click', () => (isUsed = true));
  const closeIfCovered = (): void => {
    if (!isUsed && isCovered(opener())) void popover.dismiss();
  };

  popover.addEventListener('ionPopoverWillPresent', () => {
    document.addEventListener('ionWillClose', closeWithPanel);
    document.addEventListener('ionModalDidPresent', closeIfCovered);
  });
  popover.addEventListener('ionPopoverDidPresent', () => {
    note();
    closeIfCovered();
  });
  popover.addEventListener('ionPopoverDidDismiss', () => {
    document.removeEventListener('ionWillClose', closeWithPanel);
    document.removeEventListener('ionModalDidPresent', closeIfCovered);
    removeEventListener('resize', resized);
    clearTimeout(settling);
  });
}

/** Returns whether a dialog covers the button. It may have been opening when the user pressed it. */
function isCovered(button: EventTarget | null | undefined): boolean {
  if (!(button instanceof Element && button.isConnected)) return false;
  const height = (layer: HTMLElement | null) => Number(layer?.style.zIndex ?? 0);
  const own = height(button.closest<HTMLElement>('ion-modal, ion-popover'));
  return openDialogs().some(
    (one) => one.matches(`ion-modal:not(.${FREE_FOCUS})`) && height(one) > own,
  );
}

/** A popover without a button belongs in the middle of the window. */
const anchorOf = (button: Element | undefined): Box =>
  button?.getBoundingClientRect() ?? {
    left: innerWidth / 2,
    top: innerHeight / 2,
    width: 0,
    height: 0,
  };

/**
 * Returns the new position of the content: at the same distance from its button, but inside the
 * window.
 */
export function placeBeside(
  before: { content: Box; anchor: Box },
  anchor: Box,
  { width, height }: Pick<Box, 'width' | 'height'>,
  window: Pick<Box, 'width' | 'height'>,
): Pick<Box, 'left' | 'top'> {
  const within = (start: number, size: number, room: number): number =>
    Math.max(EDGE, Math.min(start, room - size - EDGE));
  return {
    left: within(anchor.left + before.content.left - before.anchor.left, width, window.width),
    top: within(anchor.top + before.content.top - before.anchor.top, height, window.height),
  };
}
