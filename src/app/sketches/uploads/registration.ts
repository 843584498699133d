import { defer } from 'rxjs';
import type { UserDetails } from '../../account/user-details';
import { sendAndConfirm, recordWith, type Terms } from '../../core/http/send-and-confirm';
import { readJson } from '../../core/read-json';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { AppWsMethod, WsMethod } from '../../live/ws-method';
import type { SessionEntityBean } from '../../plan/session-plan';
import type { PickedFile } from './picked-file';
import { answerOf, type Fields, type UploadConnections } from './upload-roads';

/** The properties of a stored file that the server needs. */
type StoredFile = PickedFile & {
  user: UserDetails;
  onDevice: boolean;
  keepAudio: boolean;
  removeWaterMark: boolean;
};

/** How long to wait until the server accepts a stored file, in ms. */
export const TIMEOUT_MS = 90_000;

/** No other servers need to know about the file. */
const NO_OTHER_SERVERS = {
  sendLog: false,
  sendToVarden: false,
  sendToCorlis: false,
  sendToTobren: false,
};

/**
 * Tells the main server that a file was stored, so that its item appears in the folder. Each step
 * resolves with the item, and rejects if the server refused or it is unclear whether it succeeded.
 */
export class Registration {
  private hasTried = false;

  constructor(private readonly connections: UploadConnections) {}

  registerDocument(seId: number, path: string): Promise<SessionEntityBean> {
    const save = { resourceLocation: path, seId };
    return this.once(() => answerOf<unknown>(this.connections, '/drills/Session/Save.do', save), {
      read: recordWith<SessionEntityBean>('sessionEntityId'),
      find: async () => {
        const row = await this.stored<SessionEntityBean>('/drills/JSON/Session.do', { seId });
        return row?.resourceLocation === path && row;
      },
    });
  }

  /** A repeated request first checks whether the earlier one has succeeded. */
  private once<Reply, Result = true>(
    request: () => Promise<Reply>,
    terms: Terms<Reply, Result>,
  ): Promise<Result> {
    const isRepeated = this.hasTried;
    this.hasTried = true;
    return sendAndConfirm(defer(request), { ...terms, isRepeated });
  }

  /**
   * Asks for pictures of a PDF's pages. It doesn't matter if that fails, because the document is
   * stored.
   */
  async drawPages(
    file: StoredFile,
    saved: SessionEntityBean,
    path: string,
  ): Promise<SessionEntityBean> {
    const drawn = await answerOf<SessionEntityBean>(
      this.connections,
      '/drills/Session/MakePdfThumbs.do',
      {
        fileSize: file.size,
        fileType: file.mimeType,
        modifiedTime: file.lastModified,
        ...NO_OTHER_SERVERS,
        sendToVarden: true,
        un: file.user.user?.userName,
        title: file.name,
        resourceLocation: saved.resourceLocation,
        seId: saved.sessionEntityId,
      },
    ).catch(() => undefined);
    const session = drawn?.sessionEntityId ? drawn : saved;
    const { sessionEntityId, resourceLocation } = session;
    this.connections.wsPush({
      method: AppWsMethod.sessionSave,
      sessionEntityId,
      fullKey: path,
      resourceLocation,
      objectData: { sessionEntityId },
    });
    return session;
  }

  async registerMedia(
    file: StoredFile,
    sketch: CustomPracticeBean,
    storedPath: string,
  ): Promise<CustomPracticeBean> {
    const { customPracticeId: cpId } = sketch;
    await this.once(() => this.finalise(file, sketch, storedPath), {
      find: async () => {
        const query = { cpId, fw: 'js' };
        const path = '/drills/JSON/CustomPractice.do';
        const row = await this.stored<CustomPracticeBean>(path, query);
        return row?.externalFilePath === storedPath;
      },
    });
    this.connections.wsPush({
      method: WsMethod.sketchSaveExternalFilePath,
      userHash: file.user.user?.uniqueIdentifier,
      externalFilePath: storedPath,
      mimeType: file.mimeType,
      privateContent: true,
      customPracticeId: cpId,
      title: file.name,
      makeThumbs: true,
      clientSideTranscode: file.onDevice,
      objectData: { customPracticeId: cpId },
      userProfileId: file.user.userProfile?.userProfileId ?? -1,
    });
    return sketch;
  }

  /** Reads the reply as text, to distinguish "null" from a missing reply. */
  private async stored<T>(path: string, query: Fields): Promise<T | undefined> {
    const reply = await answerOf<string>(this.connections, path, query, 'text');
    return readJson<T | null>(reply) ?? undefined;
  }

  /** Asks the server to create the smaller versions of a picture or video. */
  private async finalise(
    file: StoredFile,
    sketch: CustomPracticeBean,
    path: string,
  ): Promise<string> {
    const { user } = file.user;
    const isVideo = file.mimeType.includes('video');
    const convert = file.onDevice ? 'MobileTranscodeVideo' : 'DesktopTranscodeVideo';
    const reply = await answerOf<string>(
      this.connections,
      `/drills/Sketch/${isVideo ? convert : 'LambdaResizeImages'}.do`,
      {
        efp: sketch.externalFilePath || path,
        cpId: sketch.customPracticeId,
        fileSize: file.size,
        fileType: file.mimeType,
        modifiedTime: file.lastModified,
        ...NO_OTHER_SERVERS,
        un: user?.userName,
        uaId: user?.userAccountId,
        title: file.name,
        keepAudio: file.keepAudio,
        removeWatermark: file.removeWaterMark,
        targetApp: 'CORVANE',
      },
      'text',
    );
    // Unless the server refuses, its reply doesn't matter, even if it is empty.
    return reply || 'taken';
  }
}
