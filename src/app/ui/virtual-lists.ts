import { findInFront } from '../core/focus/in-use';

/**
 * Has the long lists on the page, or in a part of it, measured again: what was laid out while hidden
 * shows only a few rows. Those lists follow the window's size.
 */
export function remeasureLists(within = ''): void {
  const isShort = findInFront(`${within} cdk-virtual-scroll-viewport`).some(
    (list) =>
      list.offsetWidth > 0 &&
      (list.querySelector('.cdk-virtual-scroll-content-wrapper')?.childElementCount ?? 0) < 7,
  );
  if (isShort) dispatchEvent(new Event('resize'));
}
