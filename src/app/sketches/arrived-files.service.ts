import { inject, Service } from '@angular/core';
import { filter, map, merge, type Observable, Subject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { SocketData } from '../live/socket-data';
import { WebsocketService } from '../live/websocket.service';
import { AppWsMethod, WsMethod } from '../live/ws-method';
import type { SessionEntityBean } from '../plan/session-plan';

/** A file that the server has, or has finished working on: its item, or its document. */
export type ArrivedFile =
  | { sketch: CustomPracticeBean; session?: undefined; status: UploadState }
  | { session: SessionEntityBean; sketch?: undefined; status: 'Done' };

/** "Stored": nothing is known yet of what becomes of it. */
export type UploadState = 'Stored' | 'Processing...' | 'Resized' | 'Done';

/** Tells folders, editors and the player of every file that arrives, from whichever device. */
@Service()
export class ArrivedFilesService {
  private readonly account = inject(UserAccountService);
  private readonly socket = inject(WebsocketService);
  private readonly announced = new Subject<ArrivedFile>();

  /** Whoever begins to listen also gets what the live connection told last. */
  readonly files: Observable<ArrivedFile> = merge(
    this.announced,
    this.socket.socketData.pipe(
      map((record) => this.fileIn(record)),
      filter((file) => file !== undefined),
      filter((file) => !this.isOtherPupils(file)),
    ),
  );

  /** For documents; the live connection tells of some of them alone, where there is one. */
  announce(session: SessionEntityBean): void {
    this.announced.next({ session, status: 'Done' });
  }

  /** For items, which the live connection tells of as well, where there is one. */
  announceItem(sketch: CustomPracticeBean): void {
    this.announced.next({ sketch, status: 'Stored' });
  }

  /** The live connection tells all pupils of a class what one of them has sent. */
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
    if (resized) return { sketch: resized, status: 'Resized' };
    const converted = sketchOf(WsMethod.transcodeComplete, true);
    if (converted) return { sketch: converted, status: 'Done' };
    const session: SessionEntityBean | undefined = this.socket.getMyData(
      AppWsMethod.sessionSave,
      record,
    )?.session;
    return session && { session, status: 'Done' };
  }
}
