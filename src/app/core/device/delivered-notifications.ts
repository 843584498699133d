import { isNativeApp } from './platform';

/** Removes the app's notifications from the phone's notification centre. */
export async function clearDeliveredNotifications(): Promise<void> {
  if (!isNativeApp()) return;
  const { PushNotifications } = await import('@capacitor/push-notifications');
  await PushNotifications.removeAllDeliveredNotifications();
}
