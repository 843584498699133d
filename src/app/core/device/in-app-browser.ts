/** Opens an address over the phone app; resolves when it is open. */
export async function openInAppBrowser(
  url: string,
  toolbarColor: string,
  closed: () => void,
): Promise<void> {
  const { Browser } = await import('@capacitor/browser');
  const listener = await Browser.addListener('browserFinished', () => {
    void listener.remove();
    closed();
  });
  await Browser.open({ url, toolbarColor });
}
