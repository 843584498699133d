import { provideHttpClient, withInterceptors } from '@angular/common/http';
import type { ApplicationConfig } from '@angular/core';
import { provideRouter, RouteReuseStrategy } from '@angular/router';
import { IonicRouteStrategy, provideIonicAngular } from '@ionic/angular';
import { provideTranslateService, TranslateLoader } from '@ngx-translate/core';
import { routes } from './app.routes';
import { CatalogueLoader } from './core/i18n/catalogue-loader';
import { MessageCompiler } from './core/i18n/message-compiler';
import { httpSessionInterceptor } from './core/http/http-session.interceptor';
import { loadingBarInterceptor } from './core/http/loading-bar.service';
import { SETTINGS, type Settings } from './core/settings';

export function appConfig(settings: Settings): ApplicationConfig {
  return {
    providers: [
      { provide: SETTINGS, useValue: settings },
      provideIonicAngular({ mode: 'ios' }),
      { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
      provideRouter(routes),
      provideHttpClient(withInterceptors([loadingBarInterceptor, httpSessionInterceptor])),
      provideTranslateService({
        lang: 'en',
        fallbackLang: 'en',
        loader: { provide: TranslateLoader, useClass: CatalogueLoader },
        compiler: MessageCompiler,
      }),
    ],
  };
}
