import {
  type MissingTranslationHandler,
  type MissingTranslationHandlerParams,
} from '@ngx-translate/core';

/** Shows nothing in place of a missing text until the texts have loaded, and its key after that. */
export class QuietUntilRead implements MissingTranslationHandler {
  handle({ key, translateService }: MissingTranslationHandlerParams): string {
    // Undefined until the texts have loaded.
    const texts: object | undefined = translateService.getTranslations('en');
    return Object.keys(texts ?? {}).length ? key : '';
  }
}
