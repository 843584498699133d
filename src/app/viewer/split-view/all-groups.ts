import {
  afterRenderEffect,
  computed,
  effect,
  ElementRef,
  inject,
  type Signal,
  untracked,
} from '@angular/core';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { SplitViewComponent } from './split-view.component';

interface GroupedList {
  /** Identifies the list. The scroll position is restored only within the same list. */
  name: Signal<unknown>;
  /** True while a single group is shown. */
  isPart: Signal<boolean>;
  showAll: () => void;
  /** Returns the element that scrolls the list of all groups; it may be a new one each time. */
  scrollArea: () => HTMLElement | undefined;
}

/** Lets Back return from a single group to the list of all groups, at its old scroll position. */
export function closeGroupOnBack({ name, isPart, showAll, scrollArea }: GroupedList): void {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const split = inject(SplitViewComponent);
  inject(BackNavigationService).add({
    // An open item with an address of its own is closed by the router.
    isOpen: computed(() => isPart() && (!!split.stack() || !split.isOpen())),
    isInFront: () => host.checkVisibility(),
    // The list stays as it is when a link leads to this section.
    close: (isWhole) => isWhole || showAll(),
  });
  let left: { name?: unknown; top: number } = { top: 0 };
  // Runs before the list is replaced, while its scroll position is still known.
  effect(() => {
    if (isPart()) left = untracked(() => ({ name: name(), top: scrollArea()?.scrollTop ?? 0 }));
  });
  afterRenderEffect(() => {
    if (isPart() || !left.top) return;
    if (left.name === untracked(name)) untracked(scrollArea)?.scrollTo(0, left.top);
    left.top = 0;
  });
}
