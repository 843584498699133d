import { isNativeApp } from './platform';

/** Reports whether the device is online, now and after each change. */
export function watchNetwork(report: (connected: boolean) => void): void {
  report(navigator.onLine);
  if (isNativeApp()) {
    void import('@capacitor/network').then(({ Network }) =>
      Network.addListener('networkStatusChange', (status) => report(status.connected)),
    );
  } else {
    addEventListener('online', () => report(true));
    addEventListener('offline', () => report(false));
  }
}
