import { afterNextRender, inject, linkedSignal, type Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FoldersService } from './folders.service';
import type { FolderContents } from './session-folder';

interface OpenItem<T> {
  /** The record that was passed to the page. */
  opened: Signal<T | undefined>;
  /** Id of the folder in which the user opened the item, if any. */
  folder: () => number | string | undefined;
  /** Finds the same item in the folder's new contents. */
  find: (contents: FolderContents, opened: Partial<T>) => Partial<T> | undefined;
  /** Whether the user is editing the item. Changes are then not shown until the next update. */
  isEdited: Signal<boolean>;
  show: (changes: Partial<T>) => void;
}

/**
 * Keeps an item's page up to date: calls `show` with what was changed since the item was opened, and
 * with what others have changed each time its folder is loaded again.
 */
export function followNews<T extends object>(item: OpenItem<T>): void {
  const { folder, opened, find, isEdited, show } = item;
  const known = linkedSignal<Partial<T> | undefined>(() => opened());
  const folders = inject(FoldersService);
  const news = folders.loadedContents.pipe(takeUntilDestroyed());
  const compare = (contents: FolderContents) => {
    const before = untracked(known);
    const now = before && find(contents, before);
    if (!now || untracked(isEdited)) return;
    const changes = changedFields(before, now);
    if (!Object.keys(changes).length) return;
    show(changes);
    known.set(now);
  };
  // The inputs of the page are not set before.
  afterNextRender(() => {
    // Turning a phone creates the page again, from the record that was opened first.
    compare(folders.known(Number(folder())));
    news.subscribe(compare);
  });
}

/**
 * Returns the fields that have changed. Compares them as text, because lists hold some numbers as
 * text. Ignores objects, because each reply has new ones.
 */
export function changedFields<T extends object>(before: T, now: T): T {
  const old = before as Record<string, unknown>;
  const fields = Object.entries(now).filter(
    ([name, value]) => typeof value !== 'object' && String(value) !== String(old[name] ?? ''),
  );
  return Object.fromEntries(fields) as T;
}
