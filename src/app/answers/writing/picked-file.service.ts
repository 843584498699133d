import { computed, effect, inject, Service, type Signal, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ArrivedFilesService } from '../../sketches/arrived-files.service';
import type { UploadFile } from '../../sketches/uploads/upload-file';
import { attachedIds, type Attachment } from '../drafts';

/**
 * The last file that was picked for a question or an answer. The user may open other pages while it
 * is uploaded.
 */
@Service()
export class PickedFileService {
  private readonly upload = signal<UploadFile | undefined>(undefined);
  private readonly item = signal<Attachment | undefined>(undefined);

  constructor() {
    inject(ArrivedFilesService).files.subscribe(({ sketch, session }) => {
      const item = sketch ?? session;
      const expected = untracked(this.upload);
      if (isSameItem(item, expected?.sketch ?? expected?.session)) this.item.set(item);
    });
  }

  /** Returns the id of the upload, for the draft to store. */
  expect(upload: UploadFile): string {
    this.item.set(undefined);
    this.upload.set(upload);
    return upload.uuid;
  }

  /** Returns the uploaded item, or the state of the upload. After a reload it is "lost". */
  outcome(name: string | undefined): Attachment | 'coming' | 'lost' {
    const upload = this.upload();
    if (!name || upload?.uuid !== name) return 'lost';
    const hasFailed = ['error', 'aborted'].includes(upload.uploadStatus());
    return this.item() ?? (hasFailed ? 'lost' : 'coming');
  }
}

/**
 * Attaches the file that was picked for this draft, and no other upload, because the post will be
 * public. The item is attached again when the server has finished its pictures. Returns the state of
 * the upload while the file isn't attached.
 */
export function attachPickedFile(
  written: () => { attached?: Attachment; uploading?: string },
  attach: (item: Attachment) => void,
): Signal<'coming' | 'lost' | undefined> {
  const picked = inject(PickedFileService);
  const outcome = computed(() => picked.outcome(written().uploading));
  effect(() => {
    const item = outcome();
    if (typeof item === 'object') untracked(() => attach(item));
  });
  inject(ArrivedFilesService)
    .files.pipe(takeUntilDestroyed())
    .subscribe(({ sketch, session }) => {
      const item = sketch ?? session;
      if (isSameItem(item, untracked(written).attached)) attach(item);
    });
  return computed(() => {
    const state = outcome();
    return written().uploading && typeof state === 'string' ? state : undefined;
  });
}

function isSameItem(one: Attachment, other: Attachment | undefined): boolean {
  const [own, others] = [attachedIds(one), attachedIds(other)];
  return (Object.keys(own) as (keyof typeof own)[]).some(
    (id) => !!own[id] && Number(own[id]) === Number(others[id]),
  );
}
