import { inject, Service } from '@angular/core';
import { isNativeApp } from '../../core/device/platform';
import { SHARE_CANCELED, shareOnDevice, type ShareRequest } from '../../core/device/share';
import { OverlayService } from '../modal/overlay.service';
import type { CopiedLink } from './share-links';

export interface ShareOptions {
  title: string;
  /** Text that goes with the link. */
  description: string;
  url: string;
  /** Addresses of files on the phone, for its share sheet. */
  files?: string[];
  image?: string;
}

/** Shares a link through the device's share sheet; browsers without one show a panel of links. */
@Service()
export class ShareService {
  private readonly overlays = inject(OverlayService);

  /** `onShared` is called once the user has shared the link. */
  shareWithOptions(options: ShareOptions, toClipboard?: CopiedLink, onShared?: () => void): void {
    const { title, description: text, url, files } = options;
    const request: ShareRequest = { title, text, url, dialogTitle: title, ...(files && { files }) };
    this.share(request, onShared).catch((error) => {
      if (String(error).includes(SHARE_CANCELED) || isNativeApp()) return;
      void this.openPanel({ ...options, toClipboard, ...request }, onShared);
    });
  }

  /** Rejects with the share sheet's error. */
  async share(request: ShareRequest, onShared?: () => void): Promise<void> {
    await shareOnDevice(request);
    onShared?.();
  }

  private async openPanel(shareOptions: object, onShared?: () => void): Promise<void> {
    const { ShareButtonsComponent } = await import('./share-buttons.component');
    const { data } = await this.overlays.open<{ didShare?: boolean }>({
      component: ShareButtonsComponent,
      componentProps: { shareOptions },
      cssClass: 'share-modal',
      backdropDismiss: false,
    });
    if (data?.didShare) onShared?.();
  }
}
