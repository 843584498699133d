import { computed, effect, inject, Service, type Signal, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ArrivedFilesService } from '../../sketches/arrived-files.service';
import type { UploadFile } from '../../sketches/uploads/upload-file';
import { attachedIds, type Attachment } from '../drafts';

/** The file that was last picked for something being written. It may arrive while its author looks elsewhere. */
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

  /** Gives the name by which the writing waits for it. */
  expect(upload: UploadFile): string {
    this.item.set(undefined);
    this.upload.set(upload);
    return upload.uuid;
  }

  /** What has become of the file of that name; "lost" also when the page has been loaded anew since. */
  outcome(name: string | undefined): Attachment | 'coming' | 'lost' {
    const upload = this.upload();
    if (!name || upload?.uuid !== name) return 'lost';
    const hasFailed = ['error', 'aborted'].includes(upload.uploadStatus());
    return this.item() ?? (hasFailed ? 'lost' : 'coming');
  }
}

/**
 * Attaches the file for which something being written waits, and no other: what is written goes public.
 * Whatever is attached is handed on again when the server has finished its pictures. Tells whether the file
 * is still on its way.
 */
export function attachPickedFile(
  written: () => { attached?: Attachment; uploading?: string },
  attach: (item: Attachment) => void,
): Signal<boolean> {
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
  return computed(() => outcome() === 'coming');
}

function isSameItem(one: Attachment, other: Attachment | undefined): boolean {
  const [own, others] = [attachedIds(one), attachedIds(other)];
  return (Object.keys(own) as (keyof typeof own)[]).some(
    (id) => !!own[id] && Number(own[id]) === Number(others[id]),
  );
}
