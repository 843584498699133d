/** The element that a popover points at, as the target of an event: Ionic expects one. */
export type AnchorEvent = Pick<Event, 'target'> & {
  /** Whether the popover opens by itself. It then doesn't take the focus. */
  isUnasked?: boolean;
};

export const anchorAt = (target: Element): AnchorEvent => ({ target });

/** Whether the user can see the anchor: its page may be hidden under another one. */
export function isInSight({ target }: AnchorEvent): boolean {
  const element = target as HTMLElement | null;
  if (!element?.isConnected || !element.checkVisibility()) return false;
  if (element.closest('.ion-page-hidden, [inert]')) return false;
  const { left, right, top, bottom } = element.getBoundingClientRect();
  return right > 0 && bottom > 0 && left < innerWidth && top < innerHeight;
}
