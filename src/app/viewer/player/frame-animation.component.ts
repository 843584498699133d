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

/** The markup of animation files calls `play` and `stop`, which do nothing here. */
const emptyFunction = () => console.log('emptyfunction');
Object.assign(window, { play: emptyFunction, stop: emptyFunction });

/** Loads a drawing with moving items from the main server and plays it. */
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
  /** Path of the file on the main server, with a leading "/". */
  readonly source = input.required<string>();
  /** Display width of the drawing in px, from which the size of its buttons is computed. */
  readonly svgWidth = input(200);
  /** Emits when the file holds no drawing that can be shown. */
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
    // Without an animation these buttons would do nothing.
    for (const button of drawing.querySelectorAll('#btPlay, #btStop')) button.remove();
  }

  private read(address: string): Promise<string> {
    const request = this.api.absoluteGetText(address, { Accept: 'image/svg+xml' });
    return firstValueFrom(request).catch(() => '');
  }

  /** Inserts the drawing into a shadow root, because all files use the same ids. */
  private insert(drawing: SVGSVGElement): void {
    const holder = this.holder().nativeElement;
    const root = holder.shadowRoot ?? holder.attachShadow({ mode: 'open' });
    root.replaceChildren(drawing);
  }
}
