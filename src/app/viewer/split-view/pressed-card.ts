/** A list builds its cards anew shortly after its column has another width; ms. */
export const REBUILT = 300;

/**
 * Finds what was pressed again, by what it says: the same card may be another element by then. Nothing
 * while its list is being built.
 */
export function pressedCard(pressed: HTMLElement): () => HTMLElement | undefined {
  const list = pressed.closest('app-result-section, cdk-virtual-scroll-viewport');
  const words = pressed.textContent;
  return () =>
    pressed.isConnected
      ? pressed
      : [...(list?.querySelectorAll('button') ?? [])].find(
          ({ textContent }) => textContent === words,
        );
}
