/** What a popover points at, as the toolkit's popovers take it: an event with its target. */
export type AnchorEvent = Pick<Event, 'target'> & {
  /** What opens there does so by itself, and leaves the focus to the page. */
  isUnasked?: boolean;
};

export const anchorAt = (target: Element): AnchorEvent => ({ target });

/** Whether the user sees the anchor: pages live on under others, and dialogs lie over them. */
export function isInSight({ target }: AnchorEvent): boolean {
  const element = target as HTMLElement | null;
  if (!element?.isConnected || !element.checkVisibility()) return false;
  if (element.closest('.ion-page-hidden, [inert]')) return false;
  const { left, right, top, bottom } = element.getBoundingClientRect();
  return right > 0 && bottom > 0 && left < innerWidth && top < innerHeight;
}
