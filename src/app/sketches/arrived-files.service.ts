import { inject, Service } from '@angular/core';
import { filter, map, merge, type Observable, Subject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { SocketData } from '../live/socket-data';
import { WebsocketService } from '../live/websocket.service';
import { AppWsMethod, WsMethod } from '../live/ws-method';
import type { SessionEntityBean } from '../plan/session-plan';

/** A file that the server has stored or processed, with its item or document. */
export type ArrivedFile =
  | { sketch: CustomPracticeBean; session?: undefined; status: UploadState }
  | { session: SessionEntityBean; sketch?: undefined; status: 'Done' };

/** "Stored": the file has arrived, but may not have been processed. */
export type UploadState = 'Stored' | 'Processing...' | 'Resized' | 'Done';

/** Emits each uploaded file, from any of the user's devices. */
@Service()
export class ArrivedFilesService {
  private readonly account = inject(UserAccountService);
  private readonly socket = inject(WebsocketService);
  private readonly announced = new Subject<ArrivedFile>();

  /** New subscribers also get the last file that the live connection reported. */
  readonly files: Observable<ArrivedFile> = merge(
    this.announced,
    this.socket.socketData.pipe(
      map((record) => this.fileIn(record)),
      filter((file) => file !== undefined),
      filter((file) => !this.isOtherPupils(file)),
    ),
  );

  /** Reports a document. The live connection reports only some documents, and may be missing. */
  announce(session: SessionEntityBean): void {
    this.announced.next({ session, status: 'Done' });
  }

  /** Reports an item. The live connection does this too, but may be missing. */
  announceItem(sketch: CustomPracticeBean): void {
    this.announced.next({ sketch, status: 'Stored' });
  }

  /** The live connection reports uploads to all pupils of a class. */
  private isOtherPupils({ sketch, session }: ArrivedFile): boolean {
    const sender = Number((sketch ?? session).userProfileId);
    const pupil = this.account.currentUser().userProfile?.userProfileId;
    return !!pupil && sender > 0 && sender !== pupil;
  }

  private fileIn(record: SocketData): ArrivedFile | undefined {
    const sketchOf = (method: string, broadcast = false): CustomPracticeBean | undefined =>
      this.socket.getMyData(method, record, broadcast)?.sketch;
    const stored = sketchOf(WsMethod.sketchSaveExternalFilePath);
    if (stored) return { sketch: stored, status: 'Processing...' };
    const resized = sketchOf(WsMethod.lambdaResizeImages);
    // A photo needs nothing else, but a video is still being converted.
    const isPhoto = !!resized?.mimeType?.includes('image');
    if (resized) return { sketch: resized, status: isPhoto ? 'Done' : 'Resized' };
    const converted = sketchOf(WsMethod.transcodeComplete, true);
    if (converted) return { sketch: converted, status: 'Done' };
    const session: SessionEntityBean | undefined = this.socket.getMyData(
      AppWsMethod.sessionSave,
      record,
    )?.session;
    return session && { session, status: 'Done' };
  }
}
