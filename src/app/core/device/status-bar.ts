/** Makes the text on the phone's status bar light, because the app's header below it is dark. */
export async function styleStatusBar(): Promise<void> {
  const { StatusBar, Style } = await import('@capacitor/status-bar');
  await StatusBar.setStyle({ style: Style.Dark });
}
