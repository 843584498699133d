import { isNativeApp } from './platform';

/** A short vibration, on a phone. */
export async function vibrate(): Promise<void> {
  if (!isNativeApp()) return;
  const { Haptics } = await import('@capacitor/haptics');
  await Haptics.vibrate();
}
