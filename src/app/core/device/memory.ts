import { isNativeApp } from './platform';

export interface DeviceMemory {
  /** Bytes in use. */
  memUsed?: number;
  /** Bytes free on the disk; older phones alone tell. */
  realDiskFree?: number;
}

/** How full the phone is at this moment; a browser does not tell. */
export async function readMemory(): Promise<DeviceMemory> {
  if (!isNativeApp()) return {};
  const { Device } = await import('@capacitor/device');
  return Device.getInfo();
}
