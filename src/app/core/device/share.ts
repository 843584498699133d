import { isNativeApp } from './platform';

export interface ShareRequest {
  title: string;
  text: string;
  url: string;
  /** Title of the phone's share dialog. */
  dialogTitle: string;
  /** Addresses of files on the phone. */
  files?: string[];
}

/** Error message of the phone's share sheet when the user cancels. */
export const SHARE_CANCELED = 'Share canceled';

export const hasShareSheet = (): boolean => isNativeApp() || 'share' in navigator;

/** Opens the device's share sheet; rejects if nothing was shared. */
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
