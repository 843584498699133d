import { type AnimationInfo, type AnimationItem, frameAt, boxOf } from './animation-info';

/** How long the last frame stays before the animation returns to its start, in ms. */
const END_STAY = 2000;
/** Size of the buttons on the screen in px. */
const BUTTON = 23;

/** Animates the items of a drawing. The drawing has its own Play and Stop buttons. */
export class SvgAnimation {
  private currentFrame = 0;
  private readonly named: Map<string, Element>;
  private elements: [AnimationItem, Element][] = [];
  private tick = 0;
  private ending: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly drawing: SVGSVGElement,
    private readonly info: AnimationInfo,
    private readonly showProgress: (percent: number) => void,
  ) {
    this.named = new Map(
      [...drawing.querySelectorAll('[id]')].map((element) => [element.id, element]),
    );
  }

  /**
   * Connects the buttons and shows the first frame. Returns false if the drawing has no buttons.
   */
  setUp(svgWidth: number): boolean {
    const play = this.find('btPlay');
    const stop = this.find('btStop');
    if (!play || !stop) return false;
    const [, , width, height] = viewBoxOf(this.drawing);
    const size = (BUTTON * width) / svgWidth;
    this.prepare(play, 'Play', [width - 1.25 * size, height - 1.25 * size], size, () =>
      this.play(),
    );
    this.prepare(stop, 'Stop', [width - 2.5 * size, height - 1.25 * size], size, () => this.stop());
    for (const item of this.info.Items) {
      const element = this.find(`i${item.Id}`);
      if (!element) continue;
      item.W = Number(element.getAttribute('width')) || item.W;
      item.H = Number(element.getAttribute('height')) || item.H;
      this.elements.push([item, element]);
    }
    this.updateItems();
    return true;
  }

  private prepare(
    button: Element,
    label: string,
    [x, y]: [number, number],
    size: number,
    press: () => void,
  ): void {
    const values = { x, y, width: size, height: size, role: 'button', tabindex: 0 };
    for (const [name, value] of Object.entries(values)) button.setAttribute(name, String(value));
    button.setAttribute('aria-label', label);
    // An invisible area around the button, so that a finger hits it more easily.
    const ground = document.createElementNS(this.drawing.namespaceURI, 'rect');
    const around = { x: x - size / 8, y: y - size / 2, width: 1.25 * size, height: 1.75 * size };
    for (const [name, value] of Object.entries({ ...around, fill: 'transparent' })) {
      ground.setAttribute(name, String(value));
    }
    button.before(ground);
    for (const part of [ground as SVGElement, button as SVGElement]) {
      part.style.cursor = 'pointer';
      part.addEventListener('click', press);
      // Prevents a focus outline after a tap.
      part.addEventListener('mousedown', (event) => event.preventDefault());
    }
    button.addEventListener('keydown', (event) => {
      const { key } = event as KeyboardEvent;
      if (key !== 'Enter' && key !== ' ') return;
      event.preventDefault();
      press();
    });
  }

  /** Plays from the current frame, or from the first if the animation has ended. */
  play(): void {
    this.halt();
    this.showNotes(false);
    const first = this.currentFrame < this.info.TotalFrames ? this.currentFrame : 0;
    let start: number | undefined;
    const advance = (now: number): void => {
      start ??= now;
      this.currentFrame = frameAt(first, now - start);
      if (this.currentFrame >= this.info.TotalFrames) {
        this.ending = setTimeout(() => this.stop(), END_STAY);
        return;
      }
      this.showProgress((this.currentFrame / this.info.TotalFrames) * 100 + 1);
      this.updateItems();
      this.tick = requestAnimationFrame(advance);
    };
    this.tick = requestAnimationFrame(advance);
  }

  stop(): void {
    this.halt();
    this.currentFrame = 0;
    this.showProgress(0);
    this.showNotes(true);
    this.updateItems();
  }

  /** Cancels the next frame and the return to the start. */
  halt(): void {
    cancelAnimationFrame(this.tick);
    clearTimeout(this.ending);
  }

  private updateItems(): void {
    for (const [item, element] of this.elements) {
      // An item stays at its last frame, even if the browser skipped that frame.
      const frame = item.Frames[Math.min(this.currentFrame, item.Frames.length - 1)];
      if (!frame) continue;
      for (const [name, value] of Object.entries(boxOf(item, frame, this.info))) {
        element.setAttribute(name, value);
      }
    }
  }

  /** Lines and labels explain the first frame and would be in the way of the moving items. */
  private showNotes(shown: boolean): void {
    for (const id of ['line', 'labels']) {
      const notes = this.find(id);
      if (shown) notes?.removeAttribute('display');
      else notes?.setAttribute('display', 'none');
    }
  }

  private find(id: string): Element | undefined {
    return this.named.get(id);
  }
}

export function viewBoxOf(drawing: SVGSVGElement): number[] {
  const own = drawing.getAttribute('viewBox');
  if (own)
    return own
      .trim()
      .split(/[\s,]+/)
      .map(Number);
  return [0, 0, ...['width', 'height'].map((name) => parseFloat(drawing.getAttribute(name) ?? ''))];
}
