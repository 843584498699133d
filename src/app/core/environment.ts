import { InjectionToken } from '@angular/core';

/** Defined only in the development build. */
declare const KESTROVA_DEVELOPMENT: boolean | undefined;

export interface Environment {
  production: boolean;
  appName: 'kestrova' | 'corvane';
}

/** Values that are fixed when the app is built. */
export const ENVIRONMENT = new InjectionToken<Environment>('environment', {
  factory: () => ({
    production: typeof KESTROVA_DEVELOPMENT === 'undefined',
    appName: 'kestrova',
  }),
});
