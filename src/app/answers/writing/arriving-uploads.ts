import { DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ArrivedFilesService } from '../../sketches/arrived-files.service';
import { attachedIds, type Attachment } from '../drafts';

/** What is being written, as far as uploads matter to it. */
export interface UploadTarget {
  attached?: Attachment;
  /** What its author has taken out again. */
  removed?: Attachment;
  /** An upload was started from here. */
  isAwaited: boolean;
}

/**
 * Hands on the uploads that become the attachment of what is being written, from the moment when the
 * returned function is called, and tells when there is nothing to wait for. With `onlyNew`, one that
 * arrived shortly before is left out.
 */
export function injectUploads(
  target: () => UploadTarget,
  attach: (item: Attachment) => void,
  /** Nothing comes of the upload that was awaited. */
  giveUp: () => void,
): (onlyNew?: boolean) => void {
  const arrived = inject(ArrivedFilesService);
  const { files } = arrived;
  const destroyRef = inject(DestroyRef);
  return (onlyNew = false) => {
    // An upload ends with the page from which it was sent.
    if (target().isAwaited && !arrived.underWay) giveUp();
    arrived.lost.pipe(takeUntilDestroyed(destroyRef)).subscribe(() => {
      if (target().isAwaited) giveUp();
    });
    let isHeld = onlyNew;
    files.pipe(takeUntilDestroyed(destroyRef)).subscribe(({ sketch, session }) => {
      const item = sketch ?? session;
      if (!isHeld && isAttached(item, target())) attach(item);
    });
    isHeld = false;
  };
}

/**
 * An upload that arrives may have been started anywhere. What was chosen by hand makes way only for
 * news of itself, or for the upload that is awaited here.
 */
export function isAttached(
  arrived: Attachment,
  { attached, removed, isAwaited }: UploadTarget,
): boolean {
  if (isSameItem(arrived, attached)) return true;
  return !isSameItem(arrived, removed) && (isAwaited || !attached);
}

function isSameItem(one: Attachment, other: Attachment | undefined): boolean {
  const [own, others] = [attachedIds(one), attachedIds(other)];
  return (Object.keys(own) as (keyof typeof own)[]).some(
    (id) => !!own[id] && Number(own[id]) === Number(others[id]),
  );
}
