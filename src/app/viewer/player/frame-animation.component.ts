import {
  Component,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import { fileAddress } from '../../core/http/own-addresses';
import { SETTINGS } from '../../core/settings';
import { sanitiseSvg } from '../../ui/sanitise-svg';
import { readAnimation } from './animation-info';
import { SvgAnimation, viewBoxOf } from './svg-animation';

/** What the files call from their own markup, wherever it is shown as it came. */
const emptyFunction = () => console.log('emptyfunction');
Object.assign(window, { play: emptyFunction, stop: emptyFunction });

/** A drawing with moving items, from a file of the main server. */
@Component({
  selector: 'app-frame-animation',
  template: `
    <div #progress class="progress"></div>
    @if (isLoading()) {
      <div class="shape"></div>
    }
    <div #holder id="svgRaw"></div>
  `,
  styles: `
    :host {
      position: relative;
      display: block;
    }

    .progress {
      position: absolute;
      z-index: 1;
      bottom: 0;
      width: 0;
      height: 3px;
      background: var(--brand);
    }

    .shape {
      border-radius: 0;
      aspect-ratio: 3 / 2;
    }
  `,
})
export class FrameAnimationComponent {
  /** Path of the file on the main server, from its first "/". */
  readonly source = input.required<string>();
  /** The width at which the drawing is shown, in px; its buttons go by it. */
  readonly svgWidth = input(200);
  /** There is no drawing to show. */
  readonly failed = output<void>();

  private readonly api = inject(ApiService);
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly mediaHost = inject(SETTINGS).mediaHost;
  private readonly destroyRef = inject(DestroyRef);
  private readonly holder = viewChild.required<ElementRef<HTMLElement>>('holder');
  private readonly progress = viewChild.required<ElementRef<HTMLElement>>('progress');
  protected readonly isLoading = signal(true);
  private animation: SvgAnimation | undefined;

  constructor() {
    effect(() => {
      const source = this.source();
      untracked(() => void this.loadSvg(source));
    });
    this.destroyRef.onDestroy(() => this.animation?.halt());
  }

  private async loadSvg(source: string): Promise<void> {
    const address = fileAddress(`${this.mainServer}/${source.slice(1)}`);
    const file = address && (await this.read(address));
    if (this.destroyRef.destroyed || source !== this.source()) return;
    const found = readAnimation(file);
    const drawing = found && sanitiseSvg(found.drawing, [this.mainServer, this.mediaHost]);
    this.isLoading.set(false);
    const box = drawing?.childElementCount ? viewBoxOf(drawing) : [];
    if (!drawing || !(box[2] > 0 && box[3] > 0)) {
      this.failed.emit();
      return;
    }
    drawing.setAttribute('viewBox', box.join(' '));
    drawing.style.cssText = 'display: block; width: 100%; height: auto';
    this.insert(drawing);
    this.animation?.halt();
    this.animation =
      found.info &&
      new SvgAnimation(drawing, found.info, (percent) => {
        this.progress().nativeElement.style.width = `${percent}%`;
      });
    if (this.animation?.setUp(this.svgWidth())) return;
    // Buttons that would do nothing.
    for (const button of drawing.querySelectorAll('#btPlay, #btStop')) button.remove();
  }

  private read(address: string): Promise<string> {
    const request = this.api.absoluteGetText(address, { Accept: 'image/svg+xml' });
    return firstValueFrom(request).catch(() => '');
  }

  /** Apart from the page: every file has the same ids, and references look for them everywhere. */
  private insert(drawing: SVGSVGElement): void {
    const holder = this.holder().nativeElement;
    const root = holder.shadowRoot ?? holder.attachShadow({ mode: 'open' });
    root.replaceChildren(drawing);
  }
}
