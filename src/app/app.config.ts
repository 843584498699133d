import { provideHttpClient } from '@angular/common/http';
import { type ApplicationConfig } from '@angular/core';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular';
import { SETTINGS, type Settings } from './core/settings';

export function appConfig(settings: Settings): ApplicationConfig {
  return {
    providers: [
      { provide: SETTINGS, useValue: settings },
      provideIonicAngular({ mode: 'ios' }),
      provideRouter([]),
      provideHttpClient(),
    ],
  };
}
