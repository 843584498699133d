/** The toolkit's popover, as far as a bubble needs it. */
type Popover = Pick<
  HTMLIonPopoverElement,
  'classList' | 'contains' | 'dismiss' | 'focusTrap' | 'keyboardClose' | 'onDidDismiss' | 'present'
>;

/**
 * Shows a popover that nobody has asked for. It is in nobody's way: a press beside it reaches what lies
 * there, and closes it. Settles with what it was closed with.
 */
export async function showBubble(popover: Popover): Promise<unknown> {
  popover.classList.add('bubble');
  popover.focusTrap = false;
  // Else it would take the focus.
  popover.keyboardClose = false;
  const giveWay = ({ target }: Event): void => {
    if (!popover.contains(target as Node)) void popover.dismiss();
  };
  // Keys press things, too, and menus open by themselves.
  const signs = ['pointerdown', 'click', 'ionPopoverWillPresent', 'ionModalWillPresent'];
  for (const sign of signs) document.addEventListener(sign, giveWay, { capture: true });
  await popover.present();
  const { data } = await popover.onDidDismiss();
  for (const sign of signs) document.removeEventListener(sign, giveWay, { capture: true });
  return data;
}
