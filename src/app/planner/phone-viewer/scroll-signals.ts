/**
 * "open" when the user has scrolled down and needs more room for the text; "close" when they are
 * back at the top.
 */
export type ScrollSignal = 'open' | 'close';

/** Scroll positions in px. */
const READS_ON = 40;
const AT_BEGINNING = 10;
/** Scrolling has ended when nothing has moved for this time (ms). */
const STILL = 150;

/** Tells from the scrolling of a text whether its card should grow or shrink again. */
export class ScrollSignals {
  private judging: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly report: (signal: ScrollSignal) => void) {}

  check(text: HTMLElement): void {
    clearTimeout(this.judging);
    this.judging = setTimeout(() => {
      if (text.isConnected) this.judge(text);
    }, STILL);
  }

  private judge(text: HTMLElement): void {
    if (text.scrollTop < AT_BEGINNING) this.report('close');
    else if (text.scrollTop > READS_ON && staysLong(text)) this.report('open');
  }
}

/**
 * Whether the text could still be scrolled back in a card that has grown. The card grows at most to
 * the top of the area that it shares with the pictures.
 */
function staysLong(text: HTMLElement): boolean {
  const growth = text.closest<HTMLElement>('.texts')?.offsetTop ?? 0;
  return growth > 0 && text.scrollHeight - text.clientHeight > growth + AT_BEGINNING;
}
