import type { Injector } from '@angular/core';
import type { SocialSignInService } from './social-sign-in.service';

/** Loads the sign-in by social networks, for those who use it. */
export async function socialSignIn(injector: Injector): Promise<SocialSignInService> {
  const { SocialSignInService } = await import('./social-sign-in.service');
  return injector.get(SocialSignInService);
}
