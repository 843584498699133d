import { isNativeApp } from './platform';

/** Reports each web address that opens the phone app. */
export function watchDeepLinks(report: (url: string) => void): void {
  if (!isNativeApp()) return;
  void import('@capacitor/app').then(({ App }) =>
    App.addListener('appUrlOpen', ({ url }) => report(url)),
  );
}
