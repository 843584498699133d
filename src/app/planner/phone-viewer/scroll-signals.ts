/** Who reads on wants more room; who is back at the beginning wants the picture again. */
export type ScrollSignal = 'open' | 'close';

/** In px. */
const READS_ON = 40;
const AT_BEGINNING = 10;
/** The card that changes its size scrolls its text too: that says nothing; ms. */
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
