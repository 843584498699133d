import {
  type EnvironmentProviders,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
} from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import { initialize, type IonicConfig, iosTransitionAnimation } from '@ionic/core/components';

/** Sets up Ionic without the dialogs that `provideIonicAngular` includes. */
export function provideIonic(
  config: IonicConfig & { useSetInputAPI?: boolean },
): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    provideAppInitializer(() => {
      // Tells Ionic's styles that the page was not rendered on a server.
      document.documentElement.classList.add('ion-ce');
      // Otherwise Ionic loads this animation from the server when the first page slides in.
      initialize({ navAnimation: iosTransitionAnimation, ...inject(ConfigToken) });
    }),
    provideComponentInputBinding(),
    AngularDelegate,
  ]);
}
