import {
  computed,
  effect,
  type OutputEmitterRef,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import type { SlideRenderedEvent } from './content-item';

/** Duration of the viewer's transition to the slide. */
const SETTLED_MS = 300;

/**
 * Reports a slide to the viewer 300 ms after `render` turns true, and again when its heading,
 * scroll area or sport changes. Call it in the slide's constructor.
 */
export function reportSlide(
  render: Signal<boolean | undefined>,
  slideRendered: OutputEmitterRef<SlideRenderedEvent>,
  report: () => SlideRenderedEvent,
): void {
  const settled = signal(false);
  const current = computed(report, { equal: sameReport });
  effect((onCleanup) => {
    settled.set(false);
    if (!render()) return;
    const timer = setTimeout(() => settled.set(true), SETTLED_MS);
    onCleanup(() => clearTimeout(timer));
  });
  effect(() => {
    if (!settled()) return;
    const event = current();
    untracked(() => slideRendered.emit(event));
  });
}

function sameReport(a: SlideRenderedEvent, b: SlideRenderedEvent): boolean {
  return a.heading === b.heading && a.scrollArea === b.scrollArea && a.sportName === b.sportName;
}
