import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { catchError, firstValueFrom, type Observable, switchMap, tap } from 'rxjs';
import { ServerReachService } from '../server-reach.service';
import type { Texts } from './parse-texts';

/** Fetches the catalogue of a language from the app's own files. */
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
      // Names in place of texts would tell nobody anything: the texts are waited for.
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

/** Something else may come in its place, with an ordinary status. */
function assertWhole(texts: Texts | Texts[string] | null): void {
  if (typeof texts === 'string') return;
  const entries = Object.values(texts ?? {});
  if (!entries.length) throw new Error('These are no texts.');
  if (!Array.isArray(texts)) entries.forEach(assertWhole);
}

/** The build has taken the texts of the finished app apart already. */
function needsParsing(texts: Texts): boolean {
  return Object.values(texts).some((text) => {
    if (typeof text === 'string') return /[{}']/.test(text);
    return !Array.isArray(text) && needsParsing(text);
  });
}
