/** The sides of a box on the page; px. */
export interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** What stays free at the window's edges; px. */
const EDGE = 8;
/** Lists are laid out anew some time after the window has changed; ms. */
const REBUILT = 500;

/**
 * Keeps a popover beside what opened it while the window changes, as when a phone is turned. The
 * toolkit places it once, when it opens. Where its button has gone, or leaves with its panel, it closes.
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
    // What was pressed may be a part of it that is drawn anew.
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
    settling = setTimeout(follow, REBUILT);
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
    const place = placeBeside(before, anchor, now, { width: innerWidth, height: innerHeight });
    const shift = `${place.left - now.left}px ${place.top - now.top}px`;
    for (const part of [content, arrow]) if (part) part.style.translate = shift;
  };

  const leaveWith = ({ target }: Event): void => {
    if ((target as Element).contains(opener() as Element | null)) void popover.dismiss();
  };

  popover.addEventListener('ionPopoverWillPresent', () =>
    document.addEventListener('ionWillClose', leaveWith),
  );
  popover.addEventListener('ionPopoverDidPresent', note);
  popover.addEventListener('ionPopoverDidDismiss', () => {
    document.removeEventListener('ionWillClose', leaveWith);
    removeEventListener('resize', resized);
    clearTimeout(settling);
  });
}

/** What nobody pressed stands in the middle of the window. */
const anchorOf = (button: Element | undefined): Box =>
  button?.getBoundingClientRect() ?? {
    left: innerWidth / 2,
    top: innerHeight / 2,
    width: 0,
    height: 0,
  };

/** Where the content goes: as it stood to its anchor, but never over the window's edges. */
export function placeBeside(
  before: { content: Box; anchor: Box },
  anchor: Box,
  { width, height }: Pick<Box, 'width' | 'height'>,
  window: Pick<Box, 'width' | 'height'>,
): Pick<Box, 'left' | 'top'> {
  const within = (place: number, size: number, room: number): number =>
    Math.max(EDGE, Math.min(place, room - size - EDGE));
  return {
    left: within(anchor.left + before.content.left - before.anchor.left, width, window.width),
    top: within(anchor.top + before.content.top - before.anchor.top, height, window.height),
  };
}
