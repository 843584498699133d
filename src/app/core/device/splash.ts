import type { SplashScreenPlugin } from '@capacitor/splash-screen';
import { isNativeApp } from './platform';

const loadSplash = () => import('@capacitor/splash-screen').then((module) => module.SplashScreen);

/** Keeps the phone's splash screen until the page has loaded, and 10 s at the longest. */
export function holdSplash(
  load: () => Promise<Pick<SplashScreenPlugin, 'show' | 'hide'>> = loadSplash,
): void {
  if (!isNativeApp()) return;
  const shown = load().then(async (splash) => {
    await splash.show({ autoHide: false }).catch(() => undefined);
    return splash;
  });
  let hidden = false;
  const hide = async (fadeOutDuration?: number) => {
    const splash = await shown;
    if (hidden) return;
    hidden = true;
    await splash.hide(fadeOutDuration ? { fadeOutDuration } : undefined);
  };
  addEventListener('load', () => void hide(250), { once: true });
  setTimeout(() => void hide(), 10_000);
}
