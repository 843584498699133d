import { InjectionToken } from '@angular/core';

/** Defined by the development build alone. */
declare const KESTROVA_DEVELOPMENT: boolean | undefined;

export interface Environment {
  production: boolean;
  appName: 'kestrova' | 'corvane';
}

/** What was fixed when the app was built. */
export const ENVIRONMENT = new InjectionToken<Environment>('environment', {
  factory: () => ({
    production: typeof KESTROVA_DEVELOPMENT === 'undefined',
    appName: 'kestrova',
  }),
});
