import {
  type MissingTranslationHandler,
  type MissingTranslationHandlerParams,
} from '@ngx-translate/core';

/** Shows nothing in the place of texts that are still on their way; only later do their names help. */
export class QuietUntilRead implements MissingTranslationHandler {
  handle({ key, translateService }: MissingTranslationHandlerParams): string {
    return Object.keys(translateService.getTranslations('en')).length ? key : '';
  }
}
