import { Capacitor } from '@capacitor/core';
import { focusedField } from '../focus/in-use';
import { isIosApp, isTouchDevice } from './platform';

export interface KeyboardEvents {
  willShow(height: number): void;
  didShow(): void;
  willHide(): void;
  didHide(): void;
}

/** Least height of an on-screen keyboard in px. The browser's own bars are lower. */
const MIN_KEYBOARD_HEIGHT = 150;

/** Reports changes of the phone's on-screen keyboard. */
export function watchKeyboard(events: KeyboardEvents): void {
  if (!Capacitor.isNativePlatform()) return watchHeight(events);
  if (!Capacitor.isPluginAvailable('Keyboard')) return;
  addEventListener('keyboardWillShow', (event) =>
    events.willShow((event as Event & { keyboardHeight?: number }).keyboardHeight ?? 0),
  );
  addEventListener('keyboardDidShow', () => events.didShow());
  addEventListener('keyboardWillHide', () => events.willHide());
  addEventListener('keyboardDidHide', () => events.didHide());
}

/**
 * Browsers don't report their keyboard. On Android, the page is less high while the keyboard is
 * open. On an iPhone, its height stays the same, so nothing is reported there.
 */
function watchHeight(events: KeyboardEvents): void {
  let [width, full] = [innerWidth, innerHeight];
  let isOpen = false;
  addEventListener('resize', () => {
    // Without a field in use, there is no keyboard: the window itself has changed.
    if (innerWidth !== width || !focusedField()) [width, full] = [innerWidth, innerHeight];
    full = Math.max(full, innerHeight);
    const lost = full - innerHeight;
    const wasOpen = isOpen;
    isOpen = lost > MIN_KEYBOARD_HEIGHT && isTouchDevice();
    if (isOpen === wasOpen) return;
    if (isOpen) {
      events.willShow(lost);
      events.didShow();
    } else {
      events.willHide();
      events.didHide();
    }
  });
}

/**
 * On an iPhone, shows or hides the bar above the keyboard, which has the button to leave a field.
 */
export async function showKeyboardBar(isVisible: boolean): Promise<void> {
  if (!isIosApp()) return;
  const { Keyboard } = await import('@capacitor/keyboard');
  await Keyboard.setAccessoryBarVisible({ isVisible });
}
