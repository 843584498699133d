import { inject, Service } from '@angular/core';
import { isDebugDevice } from '../device/debug-build';
import { ENVIRONMENT } from '../environment';
import { SETTINGS } from '../settings';

/** Tells whether the app runs for a developer, whose reports are not sent. */
@Service()
export class DevelopmentService {
  private readonly production = inject(ENVIRONMENT).production;
  private readonly mainServer = inject(SETTINGS).mainServer;

  async isDevelopment(): Promise<boolean> {
    return !this.production || isDevelopmentPage(location, this.mainServer) || isDebugDevice();
  }
}

/**
 * Whether the page comes from the development server, or from the next version under "/kvII/" on
 * the main host.
 */
export function isDevelopmentPage(
  page: Pick<Location, 'port' | 'href'>,
  mainServer: string,
): boolean {
  return page.port === '9966' || page.href.includes(`${new URL(mainServer).host}/kvII/`);
}
