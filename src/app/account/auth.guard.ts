import { inject, Injector } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { ServerReachService } from '../core/server-reach.service';
import { ReturnUrlService } from './return-url.service';
import { SignInService } from './sign-in.service';
import { socialSignIn } from './social/social-sign-in';
import { UserAccountService } from './user-account.service';

/**
 * Lets signed-in users open a page, after any login in progress has ended. For others, tries the
 * server's session and a remembered login, and else opens the welcome page.
 */
export const authGuard: CanActivateFn = async (_route, { url }) => {
  inject(ReturnUrlService).keep(url);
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
  // If the server didn't answer when the app started, don't ask it again here.
  const isLetIn = isStart && signIn.isAnswered === false ? undefined : await enter(injector);
  if (isLetIn || (isLetIn === false && !isStart)) return isLetIn;
  // Back would otherwise lead to the guarded page, and from there to the welcome page again.
  void nav.navigateRoot('/welcome', { replaceUrl: isStart });
  // The user may be signed in although the server can't be reached, so try again until it answers.
  if (isStart && !signIn.isAnswered) {
    void reach.untilAnswered(async () => {
      if (isIn()) return true;
      if (!(await signIn.isReachable())) return undefined;
      // The welcome page then opens the one that was asked for.
      await enter(injector);
      return signIn.isAnswered || undefined;
    });
  }
  return false;
};

/** Resolves to nothing if there is no login to try, or no answer from the server. */
async function enter(injector: Injector): Promise<boolean | undefined> {
  const signIn = injector.get(SignInService);
  if (await signIn.getUserProperties(true, false)) return true;
  const record = signIn.isAnswered ? await signIn.autoLogin() : undefined;
  if (record?.isSocialLogin) return (await socialSignIn(injector)).autoSocial(record, true);
  return record && signIn.login(record);
}
