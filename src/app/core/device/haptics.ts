import { isNativeApp } from './platform';

/** Vibrates briefly; does nothing in a browser. */
export async function vibrate(): Promise<void> {
  if (!isNativeApp()) return;
  const { Haptics } = await import('@capacitor/haptics');
  await Haptics.vibrate();
}
