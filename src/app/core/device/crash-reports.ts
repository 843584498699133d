import { registerPlugin } from '@capacitor/core';

/** The phone's crash reports. */
export interface CrashReports {
  setEnabled(state: { enabled: boolean }): Promise<void>;
  setUserId(user: { userId: string }): Promise<void>;
  crash(cause: { message: string }): Promise<void>;
}

export const crashReports = registerPlugin<CrashReports>('FirebaseCrashlytics');
