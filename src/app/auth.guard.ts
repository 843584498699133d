import { inject } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { NavController } from '@ionic/angular';
import { filter, firstValueFrom } from 'rxjs';
import { UserAccountService } from './account/user-account.service';

/** Lets the signed-in in, after whatever login is under way has settled; others go to the welcome page. */
export const authGuard: CanActivateFn = async () => {
  const account = inject(UserAccountService);
  const nav = inject(NavController);
  await firstValueFrom(account.loggingIn.pipe(filter((state) => state === 'no')));
  if (account.currentUser().user?.userAccountId) return true;
  if (await account.getUserProperties(true, false)) return true;
  const record = await account.autoLogin();
  if (record) return account.login(record);
  void nav.navigateRoot('/welcome');
  return false;
};
