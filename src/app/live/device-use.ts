import { BehaviorSubject } from 'rxjs';
import { readMemory } from '../core/device/memory';
import { isNativeApp } from '../core/device/platform';

/** In MiB; 0 until known. */
export interface Megabytes {
  memoryUsed: number;
  maxMemoryUsed: number;
  realDiskFree: number;
}

const MIB = 1_048_576;

/** Memory and disk use of the phone, which is sent with every call. */
export class DeviceUse {
  private readonly readings = new BehaviorSubject<Megabytes>({
    memoryUsed: 0,
    maxMemoryUsed: 0,
    realDiskFree: 0,
  });
  readonly changes = this.readings.asObservable();
  private lastRead = 0;

  get megabytes(): Megabytes {
    return this.readings.value;
  }

  /** Reads the values again, unless that was done within the last `pause` ms. */
  async read(pause = 10_000): Promise<void> {
    if (!isNativeApp() || Date.now() - this.lastRead < pause) return;
    this.lastRead = Date.now();
    const { memUsed = 0, realDiskFree = 0 } = await readMemory();
    const memoryUsed = memUsed / MIB;
    const maxMemoryUsed = Math.max(this.megabytes.maxMemoryUsed, memoryUsed);
    this.readings.next({ memoryUsed, maxMemoryUsed, realDiskFree: realDiskFree / MIB });
  }
}
