import { registerPlugin } from '@capacitor/core';

/** The phone's own analytics. */
export interface DeviceAnalytics {
  setUserId(user: { userId: string }): Promise<void>;
  logEvent(event: { name: string; params: object }): Promise<void>;
  setCurrentScreen(screen: { screenName: string }): Promise<void>;
}

export const deviceAnalytics = registerPlugin<DeviceAnalytics>('FirebaseAnalytics');
