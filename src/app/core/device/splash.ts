import { isNativeApp } from './platform';

/** Keeps the phone's splash screen until the page has loaded, and 10 s at the longest. */
export function holdSplash(): void {
  if (!isNativeApp()) return;
  // Promises hand on the module, never the plugin: a plugin answers every name, also "then".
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
