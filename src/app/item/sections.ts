import { InjectionToken, type Type } from '@angular/core';
import type { Observable } from 'rxjs';
import type { MenuItem } from './interaction/menu-item';

/** What is handed on: a drill, a user-made item or a plan. */
export type HandedItem =
  MenuItem | { drill?: undefined; sketch?: undefined; plan: { sessionEntityId: number } };

/** A place that takes items. */
export interface ItemTaker {
  /** Whether something there waits for one; absent where they are always welcome. */
  readonly isWaiting?: Observable<boolean>;
  take(item: HandedItem): unknown;
}

export type TakerName = 'clipboard' | 'question' | 'answer' | 'plan';

/** What the pages of items use of the sections above them, each loaded with the first such page. */
export interface ItemSections {
  takers: Partial<Record<TakerName, () => Promise<Type<ItemTaker>>>>;
  /**
   * Asks a question about the item, and shows those that others have asked: inputs `drill` or `sketch`,
   * and `relatedQuestions`.
   */
  questions?: () => Promise<Type<unknown>>;
}

export const ITEM_SECTIONS = new InjectionToken<ItemSections>('item sections', {
  factory: () => ({ takers: {} }),
});

/** The item's own record. */
export const recordOf = (item: HandedItem): object =>
  'plan' in item ? item.plan : (item.drill ?? item.sketch);
