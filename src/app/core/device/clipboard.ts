import { Capacitor } from '@capacitor/core';

/** Puts a text where the user can paste it from; fails when the device refuses. */
export async function writeClipboard(text: string): Promise<void> {
  if (!Capacitor.isNativePlatform()) return navigator.clipboard.writeText(text);
  const { Clipboard } = await import('@capacitor/clipboard');
  await Clipboard.write({ string: text });
}
