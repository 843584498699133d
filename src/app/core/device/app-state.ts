import { isNativeApp } from './platform';

/** Reports when the phone app leaves the screen and when it returns; does nothing in a browser. */
export function watchAppState(events: { pause?: () => void; resume?: () => void }): void {
  if (!isNativeApp()) return;
  void import('@capacitor/app').then(({ App }) => {
    void App.addListener('pause', () => events.pause?.());
    void App.addListener('resume', () => events.resume?.());
  });
}

/** Minimises the phone app, as the home button does. Everything in it stays open. */
export async function minimiseApp(): Promise<void> {
  if (!isNativeApp()) return;
  const { App } = await import('@capacitor/app');
  await App.minimizeApp();
}
