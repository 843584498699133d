import { defer } from 'rxjs';
import type { UserDetails } from '../../account/user-details';
import { haveDone, recordWith, type Terms } from '../../core/http/have-done';
import { readJson } from '../../core/read-json';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { AppWsMethod, WsMethod } from '../../live/ws-method';
import type { SessionEntityBean } from '../../plan/session-plan';
import type { PickedFile } from './picked-file';
import { answerOf, type Fields, type UploadRoads } from './upload-roads';

/** What the server is told of a stored file. */
type StoredFile = PickedFile & {
  user: UserDetails;
  onDevice: boolean;
  keepAudio: boolean;
  removeWaterMark: boolean;
};

/** How long the server may take to accept a stored file; ms. */
export const PATIENCE = 90_000;

/** No other machines have to hear of the file. */
const TELL_NOBODY = {
  sendLog: false,
  sendToVarden: false,
  sendToCorlis: false,
  sendToTobren: false,
};

/**
 * Tells the main server that a file has reached the storage, whereby its row appears in its folder.
 * Each step gives the row; it fails when it was refused, and when nobody can tell.
 */
export class Registration {
  private hasTried = false;

  constructor(private readonly roads: UploadRoads) {}

  registerDocument(seId: number, place: string): Promise<SessionEntityBean> {
    const save = { resourceLocation: place, seId };
    return this.once(() => answerOf<unknown>(this.roads, '/drills/Session/Save.do', save), {
      read: recordWith<SessionEntityBean>('sessionEntityId'),
      find: async () => {
        const row = await this.stored<SessionEntityBean>('/drills/JSON/Session.do', { seId });
        return row?.resourceLocation === place && row;
      },
    });
  }

  /** A second try looks first. */
  private once<Reply, Result = true>(
    tell: () => Promise<Reply>,
    terms: Terms<Reply, Result>,
  ): Promise<Result> {
    const isRepeated = this.hasTried;
    this.hasTried = true;
    return haveDone(defer(tell), { ...terms, isRepeated });
  }

  /** Has the pages of a PDF drawn; the document itself is there, with or without them. */
  async drawPages(
    file: StoredFile,
    saved: SessionEntityBean,
    place: string,
  ): Promise<SessionEntityBean> {
    const drawn = await answerOf<SessionEntityBean>(
      this.roads,
      '/drills/Session/MakePdfThumbs.do',
      {
        fileSize: file.size,
        fileType: file.mimeType,
        modifiedTime: file.lastModified,
        ...TELL_NOBODY,
        sendToVarden: true,
        un: file.user.user?.userName,
        title: file.name,
        resourceLocation: saved.resourceLocation,
        seId: saved.sessionEntityId,
      },
    ).catch(() => undefined);
    const session = drawn?.sessionEntityId ? drawn : saved;
    const { sessionEntityId, resourceLocation } = session;
    this.roads.wsPush({
      method: AppWsMethod.sessionSave,
      sessionEntityId,
      fullKey: place,
      resourceLocation,
      objectData: { sessionEntityId },
    });
    return session;
  }

  async registerMedia(
    file: StoredFile,
    sketch: CustomPracticeBean,
    place: string,
  ): Promise<CustomPracticeBean> {
    const { customPracticeId: cpId } = sketch;
    await this.once(() => this.finalise(file, sketch, place), {
      find: async () => {
        const query = { cpId, fw: 'js' };
        const path = '/drills/JSON/CustomPractice.do';
        const row = await this.stored<CustomPracticeBean>(path, query);
        return row?.externalFilePath === place;
      },
    });
    this.roads.wsPush({
      method: WsMethod.sketchSaveExternalFilePath,
      userHash: file.user.user?.uniqueIdentifier,
      externalFilePath: place,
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

  /** Read as a text: in a record, "there is none" would be no answer. */
  private async stored<T>(path: string, query: Fields): Promise<T | undefined> {
    return readJson<T | null>(await answerOf<string>(this.roads, path, query, 'text')) ?? undefined;
  }

  /** Hands a picture or film to those who make its smaller forms. */
  private async finalise(
    file: StoredFile,
    sketch: CustomPracticeBean,
    place: string,
  ): Promise<string> {
    const { user } = file.user;
    const isFilm = file.mimeType.includes('video');
    const convert = file.onDevice ? 'MobileTranscodeVideo' : 'DesktopTranscodeVideo';
    const reply = await answerOf<string>(
      this.roads,
      `/drills/Sketch/${isFilm ? convert : 'LambdaResizeImages'}.do`,
      {
        efp: sketch.externalFilePath || place,
        cpId: sketch.customPracticeId,
        fileSize: file.size,
        fileType: file.mimeType,
        modifiedTime: file.lastModified,
        ...TELL_NOBODY,
        un: user?.userName,
        uaId: user?.userAccountId,
        title: file.name,
        keepAudio: file.keepAudio,
        removeWatermark: file.removeWaterMark,
        targetApp: 'CORVANE',
      },
      'text',
    );
    // Unless it refuses it does not matter what it says, not even whether it says anything.
    return reply || 'taken';
  }
}
