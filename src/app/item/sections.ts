import { InjectionToken, type Type } from '@angular/core';
import type { Observable } from 'rxjs';
import type { MenuItem } from './interaction/menu-item';

export type HandedItem =
  MenuItem | { drill?: undefined; sketch?: undefined; plan: { sessionEntityId: number } };

/** Something that items can be added to, such as the clipboard or an open plan. */
export interface AddTarget {
  /** Emits whether an item can be added at the moment. Missing if that is always possible. */
  readonly isWaiting?: Observable<boolean>;
  take(item: HandedItem): unknown;
}

export type AddTargetName = 'clipboard' | 'question' | 'answer' | 'plan';

/** What the items' pages need from the sections above them, loaded with the first such page. */
export interface ItemSections {
  addTargets: Partial<Record<AddTargetName, () => Promise<Type<AddTarget>>>>;
  /**
   * Component that shows questions about the item and lets the user ask one. Its inputs are `drill`
   * or `sketch`, and `relatedQuestions`.
   */
  questions?: () => Promise<Type<unknown>>;
}

export const ITEM_SECTIONS = new InjectionToken<ItemSections>('item sections', {
  factory: () => ({ addTargets: {} }),
});

export const recordOf = (item: HandedItem): object =>
  'plan' in item ? item.plan : (item.drill ?? item.sketch);
