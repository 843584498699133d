import { isNativeApp } from './platform';

/** Reports each change of the device's connection, beginning with what the browser knows now. */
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
