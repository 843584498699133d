import type { EnvironmentProviders, Renderer2 } from '@angular/core';
import { provideGuard } from '../renderers';
import { fileAddress, linkAddress, styleValue } from './own-addresses';

/**
 * Every address and style that a template binds passes here, so no template has to ask what was in a
 * record. What is refused stays empty, as if the file were missing.
 */
export const provideAddressGate = (): EnvironmentProviders => provideGuard(guard);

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
