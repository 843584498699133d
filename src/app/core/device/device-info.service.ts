import { Service } from '@angular/core';
import type { AppInfo } from '@capacitor/app';
import type { DeviceInfo } from '@capacitor/device';
import { isNativeApp } from './platform';

/** Details of the app and the device, read once. */
@Service()
export class DeviceInfoService {
  private appInfo: Promise<AppInfo | undefined> | undefined;
  private deviceInfo: Promise<DeviceInfo> | undefined;

  /** Version, build, id and name of the phone app; undefined in a browser. */
  getAppInfo(): Promise<AppInfo | undefined> {
    this.appInfo ??= isNativeApp()
      ? import('@capacitor/app').then(({ App }) => App.getInfo())
      : Promise.resolve(undefined);
    return this.appInfo;
  }

  getDeviceInfo(): Promise<DeviceInfo> {
    this.deviceInfo ??= import('@capacitor/device').then(({ Device }) => Device.getInfo());
    return this.deviceInfo;
  }
}
