/**
 * "open" when the user scrolls down and needs more room for the text; "close" when they are back at
 * the top.
 */
export type ScrollSignal = 'open' | 'close';

/** Scroll positions in px. */
const READS_ON = 40;
const AT_BEGINNING = 10;
/**
 * After a signal, ignore scrolling for this time (ms), because the card's change of size scrolls
 * the text too.
 */
const QUIET = 1000;

export class ScrollSignals {
  private quietUntil = 0;

  constructor(private readonly report: (signal: ScrollSignal) => void) {}

  check(offset: number): void {
    if (Date.now() < this.quietUntil) return;
    if (offset > READS_ON) this.tell('open');
    else if (offset < AT_BEGINNING) this.tell('close');
  }

  private tell(signal: ScrollSignal): void {
    this.quietUntil = Date.now() + QUIET;
    this.report(signal);
  }
}
