import {
  afterRenderEffect,
  computed,
  effect,
  ElementRef,
  inject,
  type Signal,
  untracked,
} from '@angular/core';
import { StepsBackService } from '../../ui/steps-back.service';
import { SplitViewComponent } from './split-view.component';

interface GroupedList {
  /** Tells one list from the next, which begins at its top. */
  name: Signal<unknown>;
  /** Whether one group stands in the place of all. */
  isPart: Signal<boolean>;
  showAll: () => void;
  /** In which the rows of all groups lie; it may be built anew each time. */
  scrollArea: () => HTMLElement | undefined;
}

/** For a list that can show one of its groups whole: a step back leads to all of them, as they were left. */
export function leadBackToAll({ name, isPart, showAll, scrollArea }: GroupedList): void {
  const host: HTMLElement = inject(ElementRef).nativeElement;
  const split = inject(SplitViewComponent);
  inject(StepsBackService).add({
    // An item with an address is left by way of the address.
    isOpen: computed(() => isPart() && (!!split.stack() || !split.isOpen())),
    isInFront: () => host.checkVisibility(),
    close: showAll,
  });
  let left: { name?: unknown; place: number } = { place: 0 };
  // Before the rows give their place away.
  effect(() => {
    if (isPart()) left = untracked(() => ({ name: name(), place: scrollArea()?.scrollTop ?? 0 }));
  });
  afterRenderEffect(() => {
    if (isPart() || !left.place) return;
    if (left.name === untracked(name)) untracked(scrollArea)?.scrollTo(0, left.place);
    left.place = 0;
  });
}
