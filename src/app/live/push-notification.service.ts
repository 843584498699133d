import { Service } from '@angular/core';
import type { UserDetails } from '../account/user-details';

/** Push notifications of the phone app; in a browser it does nothing. */
@Service()
export class PushNotificationService {
  /** Asks for the permission, once explained, and registers this device. */
  async askForPermission(_record: UserDetails): Promise<void> {}
}
