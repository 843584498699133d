import { inject, Service } from '@angular/core';
import { BehaviorSubject, map, type Observable } from 'rxjs';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import { ArrivedFilesService, type UploadState } from './arrived-files.service';

/** An upload that the server is still processing, or has just finished. */
export interface PendingSketch {
  sketch: CustomPracticeBean;
  status: UploadState;
}

/** Keeps the server's progress with each uploaded item. */
@Service()
export class NexterService {
  private readonly pending = new BehaviorSubject<PendingSketch[]>([]);

  constructor() {
    inject(ArrivedFilesService).files.subscribe(({ sketch, status }) => {
      if (sketch && status !== 'Stored') this.follow({ sketch, status });
    });
  }

  /** Returns the progress of one item; absent if there is none. */
  getPendingSketch(
    customPracticeId: number | undefined,
  ): Observable<PendingSketch | undefined> | undefined {
    if (!customPracticeId) return undefined;
    return this.pending.pipe(map((list) => list.find(isOf(customPracticeId))));
  }

  private follow(notice: PendingSketch): void {
    const list = this.pending.value;
    const entry = list.find(isOf(notice.sketch.customPracticeId));
    if (!entry) this.pending.next([...list, notice]);
    // A notice after "Done" removes the entry.
    else if (entry.status === 'Done') this.pending.next(list.filter((one) => one !== entry));
    else this.pending.next(list.map((one) => (one === entry ? notice : one)));
  }
}

const isOf =
  (id: number) =>
  ({ sketch }: PendingSketch): boolean =>
    sketch.customPracticeId === id;
