import { signal } from '@angular/core';
import type { UserDetails } from '../../account/user-details';
import { accepted } from '../../core/http/accepted';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { newUuid } from '../../core/uuid';
import type { WsSendData } from '../../live/socket-data';
import { AppWsMethod, WsMethod } from '../../live/ws-method';
import type { SessionEntityBean } from '../../plan/session-plan';
import type { IconName } from '../../ui/icon/icon-name';
import { fileKind, type KvFileType, storedName } from './file-kinds';

/** What the main server answers to a set-up: leave to store one file, and the row that gets it. */
export interface AwsSetUpReply {
  policy: string;
  signature: string;
  /** Without the storage's own "standard" in front. */
  theDirectoryKey: string;
  sketch?: CustomPracticeBean;
  session?: SessionEntityBean;
}

export type UploadStatus = 'notStarted' | 'inProgress' | 'complete' | 'error' | 'aborted';
type ChainProgress = '' | 'init' | 'setUpRow' | 's3uploaded' | 'updatedRow' | 'finalized';
type Fields = Record<string, string | number | boolean | undefined>;

/** By which roads an upload reaches the outside. */
export interface UploadRoads {
  /** A read of the main server; nothing when it gives no reply. */
  getApiCall<T>(path: string, fields: Fields, type: 'json' | 'text'): Promise<T | undefined>;
  wsPush(call: WsSendData): void;
  /** The bucket's address, and the id of the account that may write to it. */
  bucket: string;
  accessKeyId: string;
}

/** Three shares from 0 to 1, each shown as a bar. */
export class UploadProgress {
  readonly csTranscode = signal(0);
  readonly blobbing = signal(0);
  readonly netWorkProgress = signal(0);
}

export interface UploadSource extends UploadRoads {
  user: UserDetails;
  /** The account, and the pupil in a shared one. */
  owner: string;
  selectedSportId: number;
  /** The phone app shrinks films itself. */
  onDevice: boolean;
  /** One of the two: a picked file, or the address of a photo that was just taken. */
  file?: File;
  cameraPhoto?: string;
  sessionFolderId?: number;
}

/**
 * One picked file on its way: the main server makes a row for it, the storage takes it, the main
 * server hears that it is there. Its own fields tell how far it has come.
 */
export class UploadFile extends UploadProgress {
  readonly uuid = newUuid();
  readonly user: UserDetails;
  readonly owner: string;
  readonly selectedSportId: number;
  readonly onDevice: boolean;
  readonly cameraPhoto: string | undefined;
  readonly sessionFolderId: number | undefined;
  readonly keepAudio = true;
  readonly removeWaterMark = true;

  /** Replaced by a smaller copy on a phone. */
  file: Blob | undefined;
  isShrunk = false;
  name = 'KestrovaUpload';
  mimeType = '';
  kvFileType: KvFileType = 'sessionEntity';
  purpose = 'unknown';
  eachFileName = '';
  size = 0;
  lastModified: number | undefined;
  readonly preview = signal<string | undefined>(undefined);
  readonly fallBackIcon = signal<IconName | undefined>(undefined);

  readonly uploadStatus = signal<UploadStatus>('notStarted');
  readonly lastError = signal('');
  chainProgress: ChainProgress = '';
  sketch: CustomPracticeBean | undefined;
  session: SessionEntityBean | undefined;
  xhr: XMLHttpRequest | undefined;
  /** The copy in the phone's own store: its address for the page, and its path. */
  blobSrc: string | undefined;
  blobUri: string | undefined;

  constructor(private readonly source: UploadSource) {
    super();
    this.user = source.user;
    this.owner = source.owner;
    this.selectedSportId = source.selectedSportId;
    this.onDevice = source.onDevice;
    this.cameraPhoto = source.cameraPhoto;
    this.sessionFolderId = source.sessionFolderId;
    this.file = source.file;
    this.blobbing.set(1);
    this.csTranscode.set(1);
    const type = source.file?.type ?? '';
    const isShown = /image|video/.test(type);
    this.preview.set(
      source.cameraPhoto ?? (source.file && isShown ? URL.createObjectURL(source.file) : undefined),
    );
  }

  /** Reads the file's own properties; fails for one without a type. */
  async getMimeType(): Promise<string> {
    if (this.cameraPhoto && !this.file) {
      const photo = await (await fetch(this.cameraPhoto)).blob();
      const name = this.cameraPhoto.slice(this.cameraPhoto.lastIndexOf('/') + 1);
      this.file = new File([photo], name, { type: photo.type });
    }
    const picked = this.file;
    // The smaller copy of a film has neither name nor date: those of the picked file stay.
    if (picked instanceof File) {
      this.name = picked.name || this.name;
      this.size = picked.size;
      this.lastModified = picked.lastModified;
    }
    if (!this.mimeType && !picked?.type) throw new Error(`No mimeType from ${picked?.type ?? ''}`);
    this.mimeType ||= picked?.type ?? '';
    Object.assign(this, fileKind(this.mimeType));
    return this.mimeType;
  }

  async getFallBackIcon(): Promise<void> {
    await this.getMimeType();
    this.fallBackIcon.set(this.kvFileType === 'sketch' ? 'far-image' : 'far-file');
  }

  /** Lets go of the file behind the preview. */
  resetPreview(): void {
    const preview = this.preview();
    if (preview?.startsWith('blob:') && !this.cameraPhoto) URL.revokeObjectURL(preview);
    this.preview.set(undefined);
  }

  // --- To the storage -----------------------------------------------------------------------

  async upload(): Promise<AwsSetUpReply> {
    this.chainProgress = 'init';
    this.lastError.set('');
    // Stored, registered and announced under one name, whenever the properties are read again.
    this.eachFileName = storedName(this.name, Date.now());
    try {
      const reply = await this.setUp();
      await this.postToStorage(reply);
      return reply;
    } catch (error) {
      const text = String(error);
      console.log('The upload failed:', text);
      this.lastError.set(text);
      throw text;
    }
  }

  private async setUp(): Promise<AwsSetUpReply> {
    if (!this.size) throw new Error('No size');
    if (!this.mimeType) throw new Error('No mimeType');
    if (!this.eachFileName) throw new Error('No each file name');
    const folder = this.kvFileType === 'sketch' ? 'Sketch' : 'Session';
    const reply = await this.source.getApiCall<AwsSetUpReply>(
      `/drills/${folder}/SetupAws.do`,
      {
        sportCodeId: this.selectedSportId,
        sessionFolderId: this.sessionFolderId || undefined,
        fileSize: this.size,
        title: this.name,
        fileMimeType: this.mimeType,
        fileType: `aws-${this.mimeType}`,
        sessionType: 6,
        purpose: this.purpose || undefined,
        processedFileName: this.eachFileName,
      },
      'json',
    );
    if (!reply) {
      this.chainProgress = '';
      throw new Error('Failed to set up rows');
    }
    const { policy, signature, theDirectoryKey, sketch, session } = reply;
    if (!policy || !signature || !theDirectoryKey || !(sketch ?? session)) {
      throw new Error('On Set Up AWS');
    }
    this.sketch = sketch;
    this.session = sketch ? undefined : session;
    this.chainProgress = 'setUpRow';
    return reply;
  }

  private async postToStorage({
    theDirectoryKey,
    policy,
    signature,
  }: AwsSetUpReply): Promise<void> {
    if (!this.file) throw new Error('No File on uploadFileToS3');
    this.uploadStatus.set('inProgress');
    const form = new FormData();
    form.append('key', `standard${theDirectoryKey}/${this.eachFileName}`);
    form.append('AWSAccessKeyId', this.source.accessKeyId);
    form.append('policy', policy);
    form.append('signature', signature);
    form.append('success_action_status', '201');
    // The storage passes over whatever follows the file.
    form.append('file', this.file);
    try {
      await this.send(form);
    } catch (error) {
      this.uploadStatus.set(error === 'aborted' ? 'aborted' : 'error');
      throw error;
    }
    this.chainProgress = 's3uploaded';
  }

  /** Straight to the storage, without the session; only such a request tells its progress. */
  private send(form: FormData): Promise<void> {
    const request = new XMLHttpRequest();
    this.xhr = request;
    this.netWorkProgress.set(0);
    request.open('POST', this.source.bucket);
    request.setRequestHeader('X-Requested-With', 'XMLHttpRequest');
    request.upload.onprogress = (event) => this.getProgress(event);
    request.onprogress = (event) => this.getProgress(event);
    return new Promise((resolve, reject) => {
      request.onload = () => {
        const isStored = request.status >= 200 && request.status < 300;
        if (isStored) resolve();
        else reject(`The storage answered ${request.status}`);
      };
      request.onerror = () => reject(request.responseText);
      request.onabort = () => reject('aborted');
      request.send(form);
    });
  }

  getProgress({ lengthComputable, loaded, total }: ProgressEvent): void {
    if (lengthComputable && total > 0) this.netWorkProgress.set(loaded / total);
  }

  // --- Into its row -------------------------------------------------------------------------

  /** Tells the server that the file is there; gives the row as it is then. */
  async updateRow(reply: AwsSetUpReply): Promise<CustomPracticeBean | SessionEntityBean> {
    const place = `${reply.theDirectoryKey}/${this.eachFileName}`;
    const row = await (this.kvFileType === 'sketch'
      ? this.registerMedia(place)
      : this.registerDocument(place));
    this.chainProgress = 'finalized';
    this.uploadStatus.set('complete');
    return row;
  }

  private async registerDocument(place: string): Promise<SessionEntityBean> {
    const save = { resourceLocation: place, seId: this.session?.sessionEntityId };
    const saved = await this.sessionFrom('/drills/Session/Save.do', save);
    this.chainProgress = 'updatedRow';
    if (!this.mimeType.includes('pdf')) return saved;
    const pictures = this.sessionFrom('/drills/Session/MakePdfThumbs.do', {
      fileSize: this.size,
      fileType: this.mimeType,
      modifiedTime: this.lastModified,
      sendLog: false,
      sendToVarden: true,
      sendToCorlis: false,
      sendToTobren: false,
      un: this.user.user?.userName,
      title: this.name,
      resourceLocation: saved.resourceLocation,
      seId: saved.sessionEntityId,
    });
    // The document itself is there, with or without a picture.
    const session = await pictures.catch(() => saved);
    this.source.wsPush({
      method: AppWsMethod.sessionSave,
      sessionEntityId: session.sessionEntityId,
      fullKey: place,
      resourceLocation: session.resourceLocation,
      objectData: { sessionEntityId: session.sessionEntityId },
    });
    return session;
  }

  private async sessionFrom(path: string, fields: Fields): Promise<SessionEntityBean> {
    const session = await this.source.getApiCall<SessionEntityBean>(path, fields, 'json');
    if (!session?.sessionEntityId) throw new Error('The document was not registered');
    return (this.session = session);
  }

  private async registerMedia(place: string): Promise<CustomPracticeBean> {
    const { sketch, user } = this;
    if (!sketch) throw new Error('The file has no row');
    const isFilm = this.mimeType.includes('video');
    const convert = this.onDevice ? 'MobileTranscodeVideo' : 'DesktopTranscodeVideo';
    const reply = await this.source.getApiCall<string>(
      `/drills/Sketch/${isFilm ? convert : 'LambdaResizeImages'}.do`,
      {
        efp: sketch.externalFilePath || place,
        cpId: sketch.customPracticeId,
        fileSize: this.size,
        fileType: this.mimeType,
        modifiedTime: this.lastModified,
        sendLog: false,
        sendToVarden: false,
        sendToCorlis: false,
        sendToTobren: false,
        un: user.user?.userName,
        uaId: user.user?.userAccountId,
        title: this.name,
        keepAudio: this.keepAudio,
        removeWatermark: this.removeWaterMark,
        targetApp: 'CORVANE',
      },
      'text',
    );
    // What it says otherwise does not matter, not even whether it says anything.
    if (reply === undefined || (reply && !accepted(reply))) {
      throw new Error('The file was not registered');
    }
    this.source.wsPush({
      method: WsMethod.sketchSaveExternalFilePath,
      userHash: user.user?.uniqueIdentifier,
      externalFilePath: place,
      mimeType: this.mimeType,
      privateContent: true,
      customPracticeId: sketch.customPracticeId,
      title: this.name,
      makeThumbs: true,
      clientSideTranscode: this.onDevice,
      objectData: { customPracticeId: sketch.customPracticeId },
      userProfileId: user.userProfile?.userProfileId ?? -1,
    });
    this.chainProgress = 'updatedRow';
    return sketch;
  }

  /** The registration of a picture or film by a request, in place of the live connection. */
  async saveExternalFilePath(reply: AwsSetUpReply): Promise<CustomPracticeBean | undefined> {
    const { sketch, user } = this;
    if (!sketch) throw new Error('SaveExternalFilePath with no sketch');
    const saved = await this.source.getApiCall<CustomPracticeBean>(
      '/drills/Sketch/SaveExternalFilePath.do',
      {
        efp: `${reply.theDirectoryKey}/${this.eachFileName}`,
        cpId: sketch.customPracticeId,
        fileSizeBytes: this.size,
        mimeType: this.mimeType,
        folderId: sketch.sessionFolderId || undefined,
        userProfileId: user.userProfile?.userProfileId,
        privateContent: true,
        uaId: user.user?.userAccountId,
      },
      'json',
    );
    return (this.sketch = saved);
  }
}
