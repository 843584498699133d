import {
  type EnvironmentProviders,
  inject,
  provideEnvironmentInitializer,
  type Renderer2,
  RendererFactory2,
} from '@angular/core';

/**
 * Passes each renderer to `guard`, which may replace its methods to check whatever templates do to
 * the page.
 */
export function provideRendererWrapper(guard: (renderer: Renderer2) => void): EnvironmentProviders {
  return provideEnvironmentInitializer(() => {
    const factory = inject(RendererFactory2);
    const create = factory.createRenderer.bind(factory);
    // Components of the same kind share one renderer.
    const guarded = new WeakSet<Renderer2>();
    factory.createRenderer = (host, type) => {
      const renderer = create(host, type);
      if (!guarded.has(renderer)) guard(renderer);
      guarded.add(renderer);
      return renderer;
    };
  });
}
