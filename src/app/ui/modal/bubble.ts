/** The parts of Ionic's popover that a bubble uses. */
type Popover = Pick<
  HTMLIonPopoverElement,
  'classList' | 'contains' | 'dismiss' | 'focusTrap' | 'keyboardClose' | 'onDidDismiss' | 'present'
>;

/**
 * Shows a popover that the user didn't ask for. It doesn't block the page: a press beside it closes
 * it, and still reaches what is there. Resolves to the value that it was closed with.
 */
export async function showBubble(popover: Popover): Promise<unknown> {
  popover.classList.add('bubble');
  popover.focusTrap = false;
  // Otherwise it would take the focus.
  popover.keyboardClose = false;
  const closeIfInWay = ({ target }: Event): void => {
    // The list of recent plans may open by itself for a moment, while the bubble is still opening.
    const isGlimpse = (target as Element).matches('.glimpse');
    if (!popover.contains(target as Node) && !isGlimpse) void popover.dismiss();
  };
  // Not only pointer events: keys trigger clicks, too, and menus may open by themselves.
  const eventTypes = ['pointerdown', 'click', 'ionPopoverWillPresent', 'ionModalWillPresent'];
  for (const eventType of eventTypes)
    document.addEventListener(eventType, closeIfInWay, { capture: true });
  await popover.present();
  const { data } = await popover.onDidDismiss();
  for (const eventType of eventTypes)
    document.removeEventListener(eventType, closeIfInWay, { capture: true });
  return data;
}
