import type { Injector } from '@angular/core';
import type { SocialSignInService } from './social-sign-in.service';

/** Loads the code for signing in with social networks only when it is needed. */
export async function socialSignIn(injector: Injector): Promise<SocialSignInService> {
  const { SocialSignInService } = await import('./social-sign-in.service');
  return injector.get(SocialSignInService);
}
