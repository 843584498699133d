import {
  type MissingTranslationHandler,
  type MissingTranslationHandlerParams,
} from '@ngx-translate/core';

/** Shows nothing in the place of texts that are still on their way; only later do their names help. */
export class QuietUntilRead implements MissingTranslationHandler {
  handle({ key, translateService }: MissingTranslationHandlerParams): string {
    // There are none at all before the first try has ended well.
    const texts: object | undefined = translateService.getTranslations('en');
    return Object.keys(texts ?? {}).length ? key : '';
  }
}
