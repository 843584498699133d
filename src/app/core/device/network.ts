import { isNativeApp } from './platform';

/** Reports whether the device is online, now and after each change. */
export function watchNetwork(report: (connected: boolean) => void): void {
  report(navigator.onLine);
  if (isNativeApp()) {
    void import('@capacitor/network').then(({ Network }) =>
      // Android calls a network "not connected" if it blocks Google's test, as schools' do.
      Network.addListener('networkStatusChange', ({ connectionType }) =>
        report(connectionType !== 'none'),
      ),
    );
  } else {
    addEventListener('online', () => report(true));
    addEventListener('offline', () => report(false));
  }
}
