import { Service } from '@angular/core';
import type { AppInfo } from '@capacitor/app';
import type { DeviceInfo } from '@capacitor/device';
import { loadOnce } from '../load-once';
import { isNativeApp } from './platform';

/** Details of the app and the device, read once. */
@Service()
export class DeviceInfoService {
  /** Version, build, id and name of the phone app; undefined in a browser. */
  readonly getAppInfo = loadOnce<AppInfo | undefined>(async () =>
    isNativeApp() ? (await import('@capacitor/app')).App.getInfo() : undefined,
  );

  readonly getDeviceInfo = loadOnce<DeviceInfo>(async () =>
    (await import('@capacitor/device')).Device.getInfo(),
  );
}
