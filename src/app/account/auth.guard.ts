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
  const isIn = () => !!account.currentUser().user?.userAccountId;
  await firstValueFrom(account.loggingIn.pipe(filter((state) => state === 'no')));
  if (isIn()) return true;
  const isStart = !router.navigated;
  // A server that has just kept silent to the start itself would only do so once more.
  const isLetIn = isStart && signIn.isAnswered === false ? undefined : await enter(injector);
  if (isLetIn || (isLetIn === false && !isStart)) return isLetIn;
  void nav.navigateRoot('/welcome');
  // Who opens the app behind a dead line may be signed in: only the server can tell.
  if (isStart && !signIn.isAnswered) {
    void reach.untilAnswered(async () => {
      if (isIn()) return true;
      if (!(await signIn.isReachable())) return undefined;
      if ((await enter(injector)) && router.url === '/welcome') void nav.navigateRoot(url);
      return signIn.isAnswered || undefined;
    });
  }
  return false;
};

/** Nothing where there is no login to try, or no server to try it with. */
async function enter(injector: Injector): Promise<boolean | undefined> {
  const signIn = injector.get(SignInService);
  if (await signIn.getUserProperties(true, false)) return true;
  const record = signIn.isAnswered ? await signIn.autoLogin() : undefined;
  if (record?.isSocialLogin) return (await socialSignIn(injector)).autoSocial(record, true);
  return record && signIn.login(record);
}
