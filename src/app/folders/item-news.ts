import { afterNextRender, inject, linkedSignal, type Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FoldersService } from './folders.service';
import type { FolderContents } from './session-folder';

interface OpenItem<T> {
  /** The record with which the page was opened. */
  opened: Signal<T | undefined>;
  /** The same one among what the folder holds now. */
  find: (contents: FolderContents, opened: Partial<T>) => Partial<T> | undefined;
  /** Whether its texts are being written; what has changed then waits for the next time. */
  isEdited: Signal<boolean>;
  show: (changes: Partial<T>) => void;
}

/** For the page of an item: what others change of it, each time that its folder is read again. */
export function followNews<T extends object>({ opened, find, isEdited, show }: OpenItem<T>): void {
  const known = linkedSignal<Partial<T> | undefined>(() => opened());
  const news = inject(FoldersService).news.pipe(takeUntilDestroyed());
  const compare = (contents: FolderContents) => {
    const before = untracked(known);
    const now = before && find(contents, before);
    if (!now || untracked(isEdited)) return;
    const changes = changedFields(before, now);
    if (!Object.keys(changes).length) return;
    show(changes);
    known.set(now);
  };
  // Before that the page has no item yet.
  afterNextRender(() => news.subscribe(compare));
}

/** Lists hold some numbers as texts, and what belongs to a record is an object of its own each time. */
export function changedFields<T extends object>(before: T, now: T): T {
  const old = before as Record<string, unknown>;
  const fields = Object.entries(now).filter(
    ([name, value]) => typeof value !== 'object' && String(value) !== String(old[name] ?? ''),
  );
  return Object.fromEntries(fields) as T;
}
