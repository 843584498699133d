import { Capacitor } from '@capacitor/core';

/** Whether this is the phone app, not a page in a browser. */
export const isNativeApp = (): boolean => Capacitor.isNativePlatform();

export const isIosApp = (): boolean => isNativeApp() && Capacitor.getPlatform() === 'ios';

export const isAndroidApp = (): boolean => isNativeApp() && Capacitor.getPlatform() === 'android';

/** Whether fingers are the main way to use this device, even if a mouse is connected, too. */
export const isTouchDevice = (): boolean => matchMedia('(pointer: coarse)').matches;

/** Whether the page runs in a frame; also true if the browser forbids to check. */
export function inIframe(): boolean {
  try {
    return window.self !== window.top;
  } catch {
    return true;
  }
}

/** Whether the web app is installed and runs in its own window, without tabs and address bar. */
export const isInstalledWebApp = (): boolean =>
  !isNativeApp() && matchMedia('(display-mode: standalone)').matches;
