import { Capacitor } from '@capacitor/core';
import { isIosApp } from './platform';

export interface KeyboardEvents {
  willShow(height: number): void;
  didShow(): void;
  willHide(): void;
  didHide(): void;
}

/** Reports changes of the phone's on-screen keyboard; does nothing in a browser. */
export function watchKeyboard(events: KeyboardEvents): void {
  if (!Capacitor.isNativePlatform() || !Capacitor.isPluginAvailable('Keyboard')) return;
  addEventListener('keyboardWillShow', (event) =>
    events.willShow((event as Event & { keyboardHeight?: number }).keyboardHeight ?? 0),
  );
  addEventListener('keyboardDidShow', () => events.didShow());
  addEventListener('keyboardWillHide', () => events.willHide());
  addEventListener('keyboardDidHide', () => events.didHide());
}

/**
 * On an iPhone, shows or hides the bar above the keyboard, which has the button to leave a field.
 */
export async function showKeyboardBar(isVisible: boolean): Promise<void> {
  if (!isIosApp()) return;
  const { Keyboard } = await import('@capacitor/keyboard');
  await Keyboard.setAccessoryBarVisible({ isVisible });
}
