import { isNativeApp } from './platform';

export interface ShareRequest {
  title: string;
  text: string;
  url: string;
  /** Of the phone's own share dialog. */
  dialogTitle: string;
  /** Addresses of files on the phone. */
  files?: string[];
}

/** What the phone's share sheet says when its user thought better of it. */
export const SHARE_CANCELED = 'Share canceled';

export const hasShareSheet = (): boolean => isNativeApp() || 'share' in navigator;

/** Opens the device's share sheet; fails when nothing was shared. */
export async function shareOnDevice(request: ShareRequest): Promise<void> {
  if (isNativeApp()) {
    const { Share } = await import('@capacitor/share');
    await Share.share(request);
    return;
  }
  if (!hasShareSheet()) throw new Error('This browser has no share sheet.');
  const { title, text, url } = request;
  await navigator.share({ title, text, url }).catch((error: Error) => {
    throw error.name === 'AbortError' ? new Error(SHARE_CANCELED) : error;
  });
}
