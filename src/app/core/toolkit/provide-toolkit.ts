import {
  type EnvironmentProviders,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
} from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import { initialize, type IonicConfig, iosTransitionAnimation } from '@ionic/core/components';

/** The toolkit without the dialogs that its own `provideIonicAngular` brings along. */
export function provideToolkit(
  config: IonicConfig & { useSetInputAPI?: boolean },
): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    provideAppInitializer(() => {
      // The toolkit's styles know by it that no server has prepared the page.
      document.documentElement.classList.add('ion-ce');
      // Without it, the toolkit asks the server for its animation when the first page slides in.
      initialize({ navAnimation: iosTransitionAnimation, ...inject(ConfigToken) });
    }),
    provideComponentInputBinding(),
    AngularDelegate,
  ]);
}
