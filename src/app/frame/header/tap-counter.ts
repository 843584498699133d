/** Calls `reached` if there were exactly `wanted` taps within `span` ms of the first. */
export class TapCounter {
  private taps = 0;
  private running: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly wanted: number,
    private readonly span: number,
    private readonly reached: () => void,
  ) {}

  /** Counts a tap; returns the number so far. */
  tap(): number {
    this.running ??= setTimeout(() => {
      const { taps } = this;
      this.stop();
      if (taps === this.wanted) this.reached();
    }, this.span);
    return ++this.taps;
  }

  stop(): void {
    clearTimeout(this.running);
    this.running = undefined;
    this.taps = 0;
  }
}
