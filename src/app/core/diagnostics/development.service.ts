import { inject, Service } from '@angular/core';
import { isDebugDevice } from '../device/debug-build';
import { ENVIRONMENT } from '../environment';
import { SETTINGS } from '../settings';

/** Tells whether reports would come from a developer at work and not from a user. */
@Service()
export class DevelopmentService {
  private readonly production = inject(ENVIRONMENT).production;
  private readonly mainServer = inject(SETTINGS).mainServer;

  async isDevelopment(): Promise<boolean> {
    return !this.production || isDevelopmentPage(location, this.mainServer) || isDebugDevice();
  }
}

/** Pages of the development server, and of the next version below "/kvII/" on the main host. */
export function isDevelopmentPage(
  page: Pick<Location, 'port' | 'href'>,
  mainServer: string,
): boolean {
  return page.port === '9966' || page.href.includes(`${new URL(mainServer).host}/kvII/`);
}
