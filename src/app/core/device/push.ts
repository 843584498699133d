import { InjectionToken } from '@angular/core';
import { Capacitor } from '@capacitor/core';

/** A notification as the phone passes it on. */
export interface DeviceNotification {
  body?: string;
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- whatever the sender put in
  data?: any;
}

export interface PushEvents {
  registered(token: string): void;
  failed(error: unknown): void;
  /** A notification arrived while the app was open. */
  received(notification: DeviceNotification): void;
  tapped(notification: DeviceNotification): void;
}

/** The phone's notifications. */
export interface DevicePush {
  /** Whether the phone shows the app's notifications. */
  areEnabled(): Promise<boolean>;
  /** Lets the system ask the user for permission, unless it already did. */
  requestPermission(): Promise<void>;
  /** Replaces all earlier listeners. */
  listen(events: PushEvents): Promise<void>;
  register(): Promise<void>;
  /** Ends the registration, and removes the notifications that the phone still shows. */
  unregister(): Promise<void>;
  vibrate(): Promise<void>;
  deviceId(): Promise<string>;
}

/** Resolves to nothing if the app was built without push messages; see `capacitor.config.ts`. */
const load = async () =>
  Capacitor.isPluginAvailable('PushNotifications')
    ? import('@capacitor/push-notifications')
    : undefined;

const devicePush: DevicePush = {
  async areEnabled() {
    const { LocalNotifications } = await import('@capacitor/local-notifications');
    return (await LocalNotifications.areEnabled()).value;
  },
  async requestPermission() {
    await (await load())?.PushNotifications.requestPermissions();
  },
  async listen(events) {
    const push = (await load())?.PushNotifications;
    if (!push) return;
    await push.removeAllListeners();
    await Promise.all([
      push.addListener('registration', ({ value }) => events.registered(value)),
      push.addListener('registrationError', (error) => events.failed(error)),
      push.addListener('pushNotificationReceived', (one) => events.received(one)),
      push.addListener('pushNotificationActionPerformed', (tap) => events.tapped(tap.notification)),
    ]);
  },
  async register() {
    await (await load())?.PushNotifications.register();
  },
  async unregister() {
    const push = (await load())?.PushNotifications;
    await push?.unregister();
    await push?.removeAllDeliveredNotifications();
  },
  async vibrate() {
    const { Haptics } = await import('@capacitor/haptics');
    await Haptics.vibrate();
  },
  async deviceId() {
    const { Device } = await import('@capacitor/device');
    return (await Device.getId()).identifier;
  },
};

export const DEVICE_PUSH = new InjectionToken<DevicePush>('phone notifications', {
  factory: () => devicePush,
});
