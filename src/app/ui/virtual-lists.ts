import { findInFront } from '../core/focus/in-use';

/**
 * Measures the long lists on the page, or in a part of it, again: a list that was laid out while
 * hidden shows only a few rows. Works by a resize event of the window, which the lists follow.
 */
export function remeasureLists(within = ''): void {
  const isShort = findInFront(`${within} cdk-virtual-scroll-viewport`).some(
    (list) =>
      list.offsetWidth > 0 &&
      (list.querySelector('.cdk-virtual-scroll-content-wrapper')?.childElementCount ?? 0) < 7,
  );
  if (isShort) dispatchEvent(new Event('resize'));
}
