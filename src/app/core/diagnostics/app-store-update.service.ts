/*
 * Offers an update in a dialog when the installed phone app is older than the store's version. The
 * caller passes in the store's versions, the device supplies the installed one, and a comparison
 * of the numbers decides whether the dialog opens. Its update button leads to the store page of
 * the platform.
 */
import { inject, Service } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AlertService } from '../alert.service';
import { DeviceInfoService } from '../device/device-info.service';
import { openInAppBrowser } from '../device/in-app-browser';
import { isAndroidApp, isNativeApp } from '../device/platform';
import { SETTINGS } from '../settings';

export interface StoreVersions {
  ios: string;
  android: string;
}

/** Tells users of the phone app, once per start, that the store has a newer version. */
@Service()
export class AppStoreUpdateService {
  private readonly settings = inject(SETTINGS);
  private readonly device = inject(DeviceInfoService);
  private readonly alerts = inject(AlertService);
  private readonly texts = inject(TranslateService);
  private checkedOnce = false;

  async checkInformAppVersion(versions: StoreVersions): Promise<void> {
    if (this.checkedOnce || !isNativeApp()) return;
    const newVersion = isAndroidApp() ? versions.android : versions.ios;
    const currentVersion = (await this.device.getAppInfo())?.version;
    // The flag is tested again because another call may have set it during the wait for the
    // device. It is set before the dialog opens, with no wait between, so two calls can't both
    // ask. Without a newer version it stays unset, and a later call checks again.
    if (!currentVersion || !isNewer(newVersion, currentVersion) || this.checkedOnce) return;
    this.checkedOnce = true;
    const { role } = await this.alerts.open({
      backdropDismiss: false,
      message: this.texts.instant('appVersion.updateMessage', { newVersion, currentVersion }),
      buttons: [
        { text: 'Update', role: 'update' },
        { text: 'Cancel', role: 'cancel' },
      ],
    });
    if (role === 'update') this.openAppStore();
  }

  openAppStore(): void {
    if (!isNativeApp()) return;
    const { androidStorePage, iosStorePage } = this.settings;
    const page = isAndroidApp() ? androidStorePage : iosStorePage;
    openInAppBrowser(page, '#ff0000', () => console.log('Closed')).catch((error) =>
      console.log('The store did not open', error),
    );
  }
}

/** Whether one dotted version is newer than another: 3.0.0 is newer than 2.9.15. */
export function isNewer(version: string, current: string): boolean {
  // The parts are compared as numbers, because as text "10" would come before "9". For 2.10.1 and
  // 2.9.15 the differences are 0, then 1: newer.
  const parts = String(version).split('.').map(Number);
  const known = String(current).split('.').map(Number);
  for (let index = 0; index < Math.max(parts.length, known.length); index++) {
    const difference = (parts[index] ?? 0) - (known[index] ?? 0);
    if (difference) return difference > 0;
  }
  return false;
}
