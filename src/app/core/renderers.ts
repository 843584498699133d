import {
  type EnvironmentProviders,
  inject,
  provideEnvironmentInitializer,
  type Renderer2,
  RendererFactory2,
} from '@angular/core';

/** Has everything that templates do to the page pass by `guard`, which may replace a renderer's methods. */
export function provideGuard(guard: (renderer: Renderer2) => void): EnvironmentProviders {
  return provideEnvironmentInitializer(() => {
    const factory = inject(RendererFactory2);
    const create = factory.createRenderer.bind(factory);
    // One renderer serves all components of a kind.
    const guarded = new WeakSet<Renderer2>();
    factory.createRenderer = (host, type) => {
      const renderer = create(host, type);
      if (!guarded.has(renderer)) guard(renderer);
      guarded.add(renderer);
      return renderer;
    };
  });
}
