import { Capacitor } from '@capacitor/core';

/** Whether this is the phone app and not a page in a browser. */
export const isNativeApp = (): boolean => Capacitor.isNativePlatform();

export const isIosApp = (): boolean => isNativeApp() && Capacitor.getPlatform() === 'ios';

export const isAndroidApp = (): boolean => isNativeApp() && Capacitor.getPlatform() === 'android';

/** Whether the page is shown by another page; a parent that can't be asked counts too. */
export function inIframe(): boolean {
  try {
    return window.self !== window.top;
  } catch {
    return true;
  }
}

/** Whether a browser shows the page as an app of its own, without tabs and address. */
export const isInstalledWebApp = (): boolean =>
  !isNativeApp() && matchMedia('(display-mode: standalone)').matches;
