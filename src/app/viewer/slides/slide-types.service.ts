import { inject, Service, type Type } from '@angular/core';
import type { SlideKind } from '../content-item';
import { VIEWER_SECTIONS } from '../sections';

/**
 * Loads the slide components of the sections. Those already loaded can be rendered without delay.
 */
@Service()
export class SlideTypes {
  private readonly slides = inject(VIEWER_SECTIONS).slides;
  private readonly known = new Map<SlideKind, Type<unknown>>();

  get(kind: SlideKind): Type<unknown> | undefined {
    return this.known.get(kind);
  }

  async load(kind: SlideKind): Promise<Type<unknown>> {
    const own = this.slides[kind];
    const type = own ? await own() : (await import('./plain-slide.component')).PlainSlideComponent;
    this.known.set(kind, type);
    return type;
  }
}
