import type { EnvironmentProviders, Renderer2 } from '@angular/core';
import { provideRendererWrapper } from '../renderers';
import { fileAddress, linkAddress, styleValue } from './own-addresses';

/**
 * Checks every address and style that a template binds, so that templates need not check records. A
 * refused one stays empty, as if the file were missing.
 */
export const provideAddressGate = (): EnvironmentProviders => provideRendererWrapper(guard);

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

/** Checks a list in a record as text, because the element would receive it as text. */
function admitted<T>(element: Element, name: string, value: T): T | string {
  if ((name !== 'src' && name !== 'href' && name !== 'poster') || value == null) return value;
  return (LINKS.has(element.localName) ? linkAddress : fileAddress)(String(value));
}
