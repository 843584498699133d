import { inject, Injector } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { ServerReachService } from '../core/server-reach.service';
import { AskedPageService } from './asked-page.service';
import { SignInService } from './sign-in.service';
import { socialSignIn } from './social/social-sign-in';
import { UserAccountService } from './user-account.service';

/**
 * Lets the signed-in in, after whatever login is under way has settled. Others enter by a living
 * server session or a remembered login, or else come to the welcome page.
 */
export const authGuard: CanActivateFn = async (_route, { url }) => {
  inject(AskedPageService).keep(url);
  const account = inject(UserAccountService);
  const signIn = inject(SignInService);
  const nav = inject(NavController);
  const injector = inject(Injector);
  const reach = inject(ServerReachService);
  const router = inject(Router);
  await firstValueFrom(account.loggingIn.pipe(filter((state) => state === 'no')));
  if (account.currentUser().user?.userAccountId) return true;
  if (await signIn.getUserProperties(true, false)) return true;
  const record = await signIn.autoLogin();
  if (record?.isSocialLogin) return (await socialSignIn(injector)).autoSocial(record, true);
  if (record) return signIn.login(record);
  // Who opens the app behind a dead line may be signed in: only the server can tell.
  if (!signIn.isAnswered && !router.navigated) {
    await reach.untilAnswered(async () => {
      await signIn.getUserProperties(true, false);
      return signIn.isAnswered || undefined;
    });
    if (account.currentUser().user?.userAccountId) return true;
  }
  void nav.navigateRoot('/welcome');
  return false;
};
