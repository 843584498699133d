import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { catchError, firstValueFrom, type Observable, switchMap, tap } from 'rxjs';
import { ServerReachService } from '../server-reach.service';
import type { Texts } from './parse-texts';

/** Loads the texts of a language from the app's own files. */
@Service()
export class CatalogueLoader implements TranslateLoader {
  private readonly http = inject(HttpClient);
  private readonly reach = inject(ServerReachService);

  getTranslation(language: string): Observable<TranslationObject> {
    const catalogue = this.http
      .get<Texts>(`./assets/i18n/${language}.json`)
      .pipe(tap((texts) => assertWhole(texts)));
    const answer = () => firstValueFrom(catalogue).catch(() => undefined);
    return catalogue.pipe(
      // Without its texts the app is of no use, so keep trying.
      catchError(() => this.reach.untilAnswered(answer)),
      switchMap(async (texts) => {
        const parsed = needsParsing(texts)
          ? (await import('./parse-texts')).parseTexts(texts, language)
          : texts;
        return parsed as TranslationObject;
      }),
    );
  }
}

/** The server may send something else with status 200. */
function assertWhole(texts: Texts | Texts[string] | null): void {
  if (typeof texts === 'string') return;
  const entries = Object.values(texts ?? {});
  if (!entries.length) throw new Error('These are no texts.');
  if (!Array.isArray(texts)) entries.forEach(assertWhole);
}

/** Whether the texts must still be parsed. The production build has already done it. */
function needsParsing(texts: Texts): boolean {
  return Object.values(texts).some((text) => {
    if (typeof text === 'string') return /[{}']/.test(text);
    return !Array.isArray(text) && needsParsing(text);
  });
}
