import {
  type EnvironmentProviders,
  inject,
  provideEnvironmentInitializer,
  type Renderer2,
  RendererFactory2,
} from '@angular/core';
import { fileAddress, linkAddress, styleValue } from './own-addresses';

/**
 * Every address and style that a template binds passes here, so no template has to ask what was in a
 * record. What is refused stays empty, as if the file were missing.
 */
export function provideAddressGate(): EnvironmentProviders {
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

function guard(renderer: Renderer2): void {
  const { setAttribute, setProperty, setStyle } = renderer;
  renderer.setAttribute = (element, name, value, namespace) =>
    setAttribute.call(renderer, element, name, admitted(element, name, value), namespace);
  renderer.setProperty = (element, name, value) =>
    setProperty.call(renderer, element, name, admitted(element, name, value));
  renderer.setStyle = (element, name, value, flags) =>
    setStyle.call(renderer, element, name, value && styleValue(String(value)), flags);
}

const LINKS = new Set(['a', 'area', 'iframe']);

/** A list in a record would become a text on its way to the element, so it is judged as one. */
function admitted<T>(element: Element, name: string, value: T): T | string {
  if ((name !== 'src' && name !== 'href' && name !== 'poster') || value == null) return value;
  return (LINKS.has(element.localName) ? linkAddress : fileAddress)(String(value));
}
