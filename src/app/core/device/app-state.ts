import { isNativeApp } from './platform';

/** Tells when the phone app leaves the screen and when it comes back; a browser tells nothing. */
export function watchAppState(events: { pause?: () => void; resume?: () => void }): void {
  if (!isNativeApp()) return;
  void import('@capacitor/app').then(({ App }) => {
    void App.addListener('pause', () => events.pause?.());
    void App.addListener('resume', () => events.resume?.());
  });
}

/** Leaves the phone app as its home button does, with everything open in it. */
export async function minimiseApp(): Promise<void> {
  if (!isNativeApp()) return;
  const { App } = await import('@capacitor/app');
  await App.minimizeApp();
}
