/*
 * Runs the loader through ngx-translate's own service, with a fake server that first sends an
 * unusable catalogue and then a proper one. The loader must keep waiting instead of failing, and
 * finish the same request once it is told to try again.
 */
import { TestBed } from '@angular/core/testing';
import {
  provideMissingTranslationHandler,
  provideTranslateLoader,
  provideTranslateService,
  TranslateService,
} from '@ngx-translate/core';
import { expect, it } from 'vitest';
import { FakeServer } from '../../../testing/fake-server';
import { ServerReachService } from '../server-reach.service';
import { CatalogueLoader } from './catalogue-loader';
import { QuietUntilRead } from './quiet-until-read';

it.each(['<html>', null, {}, [], { tabs: { home: null } }])(
  'shows no texts while the server sends %o, and the right ones after that',
  async (reply) => {
    const server = new FakeServer().on('en.json', reply);
    TestBed.configureTestingModule({
      providers: [
        ...server.providers(),
        provideTranslateService({
          loader: provideTranslateLoader(CatalogueLoader),
          missingTranslationHandler: provideMissingTranslationHandler(QuietUntilRead),
        }),
      ],
    });
    const texts = TestBed.inject(TranslateService);
    const reach = TestBed.inject(ServerReachService);
    texts.use('en').subscribe();
    // Wait until the loader has rejected the first reply; changing the server's answer earlier
    // could skip the retry.
    await expect.poll(() => reach.isWanting()).toBe(true);
    // By default, ngx-translate would return the key "tabs.home" for a missing text.
    expect(texts.instant('tabs.home')).toBe('');
    server.on('en.json', { tabs: { home: 'Home' } });
    reach.tryAgain();
    await expect.poll(() => texts.instant('tabs.home')).toBe('Home');
  },
);
