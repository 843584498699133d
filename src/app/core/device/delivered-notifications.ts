import { isNativeApp } from './platform';

/** Takes the app's notifications out of the phone's notification centre. */
export async function clearDeliveredNotifications(): Promise<void> {
  if (!isNativeApp()) return;
  const { PushNotifications } = await import('@capacitor/push-notifications');
  await PushNotifications.removeAllDeliveredNotifications();
}
