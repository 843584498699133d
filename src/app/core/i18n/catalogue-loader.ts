import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { type Observable, switchMap } from 'rxjs';
import type { Texts } from './parse-texts';

/** Fetches the catalogue of a language from the app's own files. */
@Service()
export class CatalogueLoader implements TranslateLoader {
  private readonly http = inject(HttpClient);

  getTranslation(language: string): Observable<TranslationObject> {
    return this.http.get<Texts>(`./assets/i18n/${language}.json`).pipe(
      switchMap(async (texts) => {
        const parsed = needsParsing(texts)
          ? (await import('./parse-texts')).parseTexts(texts, language)
          : texts;
        return parsed as TranslationObject;
      }),
    );
  }
}

/** The build has taken the texts of the finished app apart already. */
function needsParsing(texts: Texts): boolean {
  return Object.values(texts).some((text) => {
    if (typeof text === 'string') return /[{}']/.test(text);
    return !Array.isArray(text) && needsParsing(text);
  });
}
