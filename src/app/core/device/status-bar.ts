import { SystemBars, SystemBarsStyle } from '@capacitor/core';

/** Makes the text on the phone's status bar light, because the app's header below it is dark. */
export async function styleStatusBar(): Promise<void> {
  const { StatusBar, Style } = await import('@capacitor/status-bar');
  await StatusBar.setStyle({ style: Style.Dark });
  // After the phone was turned, Android restores the style that this plugin knows.
  await SystemBars.setStyle({ style: SystemBarsStyle.Dark });
}
