import { isNativeApp } from './platform';

export interface DeviceMemory {
  /** Bytes in use. */
  memUsed?: number;
  /** Bytes free on the disk; only older phones report it. */
  realDiskFree?: number;
}

/** Returns the phone's use of memory and disk; empty in a browser. */
export async function readMemory(): Promise<DeviceMemory> {
  if (!isNativeApp()) return {};
  const { Device } = await import('@capacitor/device');
  return Device.getInfo();
}
