import { Capacitor } from '@capacitor/core';
import { isIosApp } from './platform';

export interface KeyboardEvents {
  willShow(height: number): void;
  didShow(): void;
  willHide(): void;
  didHide(): void;
}

/** Follows the phone's on-screen keyboard; a browser tells nothing of it. */
export function watchKeyboard(events: KeyboardEvents): void {
  if (!Capacitor.isNativePlatform() || !Capacitor.isPluginAvailable('Keyboard')) return;
  addEventListener('keyboardWillShow', (event) =>
    events.willShow((event as Event & { keyboardHeight?: number }).keyboardHeight ?? 0),
  );
  addEventListener('keyboardDidShow', () => events.didShow());
  addEventListener('keyboardWillHide', () => events.willHide());
  addEventListener('keyboardDidHide', () => events.didHide());
}

/** On an iPhone: whether the page shrinks above the keyboard or is covered by it. */
export async function shrinkForKeyboard(shrinks: boolean): Promise<void> {
  if (!isIosApp()) return;
  const { Keyboard, KeyboardResize } = await import('@capacitor/keyboard');
  await Keyboard.setResizeMode({ mode: shrinks ? KeyboardResize.Body : KeyboardResize.None });
}

/** On an iPhone: the bar above the keyboard, by which one leaves a field. */
export async function showKeyboardBar(isVisible: boolean): Promise<void> {
  if (!isIosApp()) return;
  const { Keyboard } = await import('@capacitor/keyboard');
  await Keyboard.setAccessoryBarVisible({ isVisible });
}
