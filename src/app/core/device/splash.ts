import { isNativeApp } from './platform';

/** Shows the phone's splash screen until the page has loaded, but no longer than 10 s. */
export function holdSplash(): void {
  if (!isNativeApp()) return;
  // Resolve to the module, because plugins seem to have every method, even `then`, and a promise
  // would wait for that.
  const shown = import('@capacitor/splash-screen').then(async (plugins) => {
    await plugins.SplashScreen.show({ autoHide: false }).catch(() => undefined);
    return plugins;
  });
  let hidden = false;
  const hide = async (fadeOutDuration?: number) => {
    const { SplashScreen } = await shown;
    if (hidden) return;
    hidden = true;
    await SplashScreen.hide(fadeOutDuration ? { fadeOutDuration } : undefined);
  };
  addEventListener('load', () => void hide(250), { once: true });
  setTimeout(() => void hide(), 10_000);
}
