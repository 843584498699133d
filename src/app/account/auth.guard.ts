import { inject, Injector } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { UserAccountService } from './user-account.service';
import { socialSignIn } from './social/social-sign-in';

/**
 * Lets the signed-in in, after whatever login is under way has settled. Others enter by a living
 * server session or a remembered login, or else come to the welcome page.
 */
export const authGuard: CanActivateFn = async () => {
  const account = inject(UserAccountService);
  const nav = inject(NavController);
  const injector = inject(Injector);
  await firstValueFrom(account.loggingIn.pipe(filter((state) => state === 'no')));
  if (account.currentUser().user?.userAccountId) return true;
  if (await account.getUserProperties(true, false)) return true;
  const record = await account.autoLogin();
  if (record?.isSocialLogin) return (await socialSignIn(injector)).autoSocial(record, true);
  if (record) return account.login(record);
  void nav.navigateRoot('/welcome');
  return false;
};
