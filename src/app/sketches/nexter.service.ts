import { inject, Service } from '@angular/core';
import { BehaviorSubject, map, type Observable } from 'rxjs';
import type { SocketData } from '../live/socket-data';
import { WebsocketService } from '../live/websocket.service';
import type { CustomPracticeBean } from '../core/records/custom-practice';

/** An upload that the server is still working on, or has just finished. */
export interface PendingSketch {
  sketch: CustomPracticeBean;
  status: 'Processing...' | 'Resized' | 'Done';
}

/** Keeps what the live connection tells of uploads, by the uploaded item. */
@Service()
export class NexterService {
  private readonly socket = inject(WebsocketService);
  private readonly pending = new BehaviorSubject<PendingSketch[]>([]);

  constructor() {
    this.socket.socketData.subscribe((record) => this.follow(record));
  }

  /** The state of one item, absent while there is none. */
  getPendingSketch(
    customPracticeId: number | undefined,
  ): Observable<PendingSketch | undefined> | undefined {
    if (!customPracticeId) return undefined;
    return this.pending.pipe(map((list) => list.find(isOf(customPracticeId))));
  }

  private follow(record: SocketData): void {
    const notice = this.noticeIn(record);
    if (!notice) return;
    const list = this.pending.value;
    const entry = list.find(isOf(notice.sketch.customPracticeId));
    if (!entry) this.pending.next([...list, notice]);
    // What comes after the end is an echo of it.
    else if (entry.status === 'Done') this.pending.next(list.filter((one) => one !== entry));
    else this.pending.next(list.map((one) => (one === entry ? notice : one)));
  }

  private noticeIn(record: SocketData): PendingSketch | undefined {
    const sketchOf = (method: string, broadcast = false): CustomPracticeBean | undefined =>
      this.socket.getMyData(method, record, broadcast)?.sketch;
    const saved = sketchOf('sketchSaveExternalFilePath');
    if (saved) return { sketch: saved, status: 'Processing...' };
    const resized = sketchOf('lambdaResizeImages');
    if (resized) return { sketch: resized, status: 'Resized' };
    const finished = sketchOf('transcodeComplete', true);
    return finished && { sketch: finished, status: 'Done' };
  }
}

const isOf =
  (id: number) =>
  ({ sketch }: PendingSketch): boolean =>
    sketch.customPracticeId === id;
