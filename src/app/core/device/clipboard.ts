import { Capacitor } from '@capacitor/core';

/** Copies a text to the clipboard; rejects if the device refuses. */
export async function writeClipboard(text: string): Promise<void> {
  if (!Capacitor.isNativePlatform()) return navigator.clipboard.writeText(text);
  const { Clipboard } = await import('@capacitor/clipboard');
  await Clipboard.write({ string: text });
}
