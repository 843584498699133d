import { PlatformLocation } from '@angular/common';
import { provideHttpClient, withInterceptors, withXhr } from '@angular/common/http';
import {
  type ApplicationConfig,
  ErrorHandler,
  provideBrowserGlobalErrorListeners,
  Sanitizer,
} from '@angular/core';
import { REMOVE_STYLES_ON_COMPONENT_DESTROY } from '@angular/platform-browser';
import { provideRouter, RouteReuseStrategy, UrlSerializer, withPreloading } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { NavController } from '@ionic/angular/nav-controller';
import {
  provideMissingTranslationHandler,
  provideTranslateCompiler,
  provideTranslateLoader,
  provideTranslateService,
} from '@ngx-translate/core';
import { signedInPerson } from './account/signed-in';
import { routes } from './app.routes';
import { AppPlatformLocation } from './core/app-platform-location';
import { ChunkErrorHandler } from './core/chunk-error-handler';
import { isNativeApp, isTouchDevice } from './core/device/platform';
import { provideKeptFocus } from './core/focus/kept-focus';
import { provideAddressGate } from './core/http/address-gate';
import { httpSessionInterceptor } from './core/http/http-session.interceptor';
import { loadingBarInterceptor } from './core/http/loading-bar.service';
import { takeOwnHosts } from './core/http/own-addresses';
import { timeoutInterceptor } from './core/http/timeout';
import { CatalogueLoader } from './core/i18n/catalogue-loader';
import { MessageCompiler } from './core/i18n/message-compiler';
import { QuietUntilRead } from './core/i18n/quiet-until-read';
import { provideIonic } from './core/ionic/provide-ionic';
import { serversOf, SETTINGS, type Settings } from './core/settings';
import { SteadyNavController } from './core/steady-nav-controller';
import { provideTranslatedTexts } from './core/translated-texts';
import { FRAME_SECTIONS } from './frame/sections';
import { ITEM_SECTIONS } from './item/sections';
import { frameSections, itemSections, viewerSections } from './sections';
import { PreloadSectionsService } from './start/preload-sections.service';
import { TolerantUrlSerializer } from './start/tolerant-url-serializer';
import { PAGE_PREVIEW } from './ui/page-preview';
import { SIGNED_IN_PERSON } from './ui/portrait.service';
import { TextSanitizer } from './ui/text-sanitizer';
import { VIEWER_SECTIONS } from './viewer/sections';

export function appConfig(settings: Settings): ApplicationConfig {
  takeOwnHosts([location.origin, ...serversOf(settings)]);
  return {
    providers: [
      { provide: Sanitizer, useExisting: TextSanitizer },
      provideAddressGate(),
      provideKeptFocus(),
      provideTranslatedTexts(),
      { provide: SETTINGS, useValue: settings },
      provideIonic({
        mode: 'ios',
        useSetInputAPI: true,
        animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
        // Browsers have their own swipe for Back, which would go back twice.
        swipeBackEnabled: isNativeApp(),
        // Ionic takes every computer with a touch screen for a phone.
        platform: {
          desktop: () => !isTouchDevice(),
          mobile: isTouchDevice,
          mobileweb: () => isTouchDevice() && !isNativeApp(),
        },
      }),
      { provide: PlatformLocation, useExisting: AppPlatformLocation },
      { provide: NavController, useClass: SteadyNavController },
      { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
      provideRouter(routes, withPreloading(PreloadSectionsService)),
      { provide: UrlSerializer, useClass: TolerantUrlSerializer },
      { provide: FRAME_SECTIONS, useValue: frameSections },
      { provide: VIEWER_SECTIONS, useValue: viewerSections },
      { provide: ITEM_SECTIONS, useValue: itemSections },
      {
        provide: PAGE_PREVIEW,
        useValue: () =>
          import('./printing/preview/session-overview.component').then(
            (m) => m.SessionOverviewComponent,
          ),
      },
      { provide: SIGNED_IN_PERSON, useFactory: signedInPerson },
      { provide: ErrorHandler, useExisting: ChunkErrorHandler },
      // Keep the styles of removed components: removing them makes the browser match all rules
      // again.
      { provide: REMOVE_STYLES_ON_COMPONENT_DESTROY, useValue: false },
      // Without zones, uncaught errors of promises and events reach the error handler only this
      // way.
      provideBrowserGlobalErrorListeners(),
      provideHttpClient(
        withInterceptors([loadingBarInterceptor, httpSessionInterceptor, timeoutInterceptor]),
        // The other backend drops the text of a reply that isn't JSON, such as a login page.
        withXhr(),
      ),
      provideTranslateService({
        lang: 'en',
        fallbackLang: 'en',
        loader: provideTranslateLoader(CatalogueLoader),
        compiler: provideTranslateCompiler(MessageCompiler),
        missingTranslationHandler: provideMissingTranslationHandler(QuietUntilRead),
      }),
    ],
  };
}
