import { signal } from '@angular/core';
import type { UserDetails } from '../../account/user-details';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { SessionEntityBean } from '../../plan/session-plan';
import { storedName } from './file-kinds';
import { PickedFile } from './picked-file';
import { Registration } from './registration';
import type { UploadConnections } from './upload-roads';

/**
 * The main server's reply before an upload: the permission to store one file, and the item for it.
 */
export interface AwsSetUpReply {
  policy: string;
  signature: string;
  /** Path in the storage, without "standard" at the beginning. */
  theDirectoryKey: string;
  sketch?: CustomPracticeBean;
  session?: SessionEntityBean;
}

/** The storage's status code for a stored file. */
const STORED = 201;
const REFUSED = 403;
/**
 * How long an upload may stand still before it fails; ms. Doesn't include the time that it waits for
 * others, because browsers send only six files at once.
 */
const STANDSTILL = 60_000;

export type UploadStatus = 'notStarted' | 'inProgress' | 'complete' | 'error' | 'aborted';
type ChainProgress = '' | 'init' | 'setUpRow' | 's3uploaded' | 'updatedRow' | 'finalized';

export interface UploadSource extends UploadConnections {
  user: UserDetails;
  selectedSportId: number;
  /** Whether the phone app shrinks videos itself. */
  onDevice: boolean;
  /** Either a picked file, or the address of a photo that was just taken. */
  file?: File;
  cameraPhoto?: string;
  sessionFolderId?: number;
}

/**
 * The upload of one file in three steps: the main server creates an item, the storage takes the
 * file, and the main server registers it. The fields show the progress.
 */
export class UploadFile extends PickedFile {
  readonly user: UserDetails;
  readonly selectedSportId: number;
  readonly onDevice: boolean;
  readonly sessionFolderId: number | undefined;
  readonly keepAudio = true;
  readonly removeWaterMark = true;

  eachFileName = '';
  readonly uploadStatus = signal<UploadStatus>('notStarted');
  readonly lastError = signal('');
  chainProgress: ChainProgress = '';
  sketch: CustomPracticeBean | undefined;
  session: SessionEntityBean | undefined;
  xhr: XMLHttpRequest | undefined;
  /**
   * Where the file is stored. Kept for the next try, because asking again would create a second
   * item.
   */
  private target: AwsSetUpReply | undefined;
  private readonly registration: Registration;

  constructor(private readonly source: UploadSource) {
    super(source.file, source.cameraPhoto);
    this.registration = new Registration(source);
    this.user = source.user;
    this.selectedSportId = source.selectedSportId;
    this.onDevice = source.onDevice;
    this.sessionFolderId = source.sessionFolderId;
  }

  /** Whether the user has picked the same file for the same folder. */
  isLike(other: UploadFile): boolean {
    return (['name', 'size', 'lastModified', 'sessionFolderId'] as const).every(
      (field) => this[field] === other[field],
    );
  }

  // --- Storing the file ---------------------------------------------------------------------

  async upload(): Promise<AwsSetUpReply> {
    this.lastError.set('');
    // The file is already stored; only its registration has failed.
    if (this.target && this.chainProgress === 's3uploaded') return this.target;
    this.chainProgress = 'init';
    // Choose the name only once, because it is used for storing and for registering the file.
    if (!this.target) this.eachFileName = storedName(this.name, Date.now());
    try {
      return await this.store();
    } catch (error) {
      const text = String(error);
      console.log('The upload failed:', text);
      this.lastError.set(text);
      throw text;
    }
  }

  private async store(isRepeated = false): Promise<AwsSetUpReply> {
    const known = this.target;
    const target = known ?? (await this.setUp());
    this.target = target;
    try {
      await this.postToStorage(target);
    } catch (error) {
      // The permission expires after an hour. It may be from an earlier try, or the file had to wait
      // for many others.
      const mayHaveExpired = !this.target && (known || this.xhr?.status === REFUSED);
      if (mayHaveExpired && !isRepeated) return this.store(true);
      throw error;
    }
    return target;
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
    form.append('success_action_status', `${STORED}`);
    // The storage ignores all fields after the file.
    form.append('file', this.file);
    try {
      await this.send(form);
    } catch (error) {
      this.uploadStatus.set(error === 'aborted' ? 'aborted' : 'error');
      throw error;
    }
    this.chainProgress = 's3uploaded';
  }

  /**
   * Sends the file to the storage, without the session. Only this kind of request reports its
   * progress.
   */
  private send(form: FormData): Promise<void> {
    const request = new XMLHttpRequest();
    this.xhr = request;
    this.netWorkProgress.set(0);
    request.open('POST', this.source.bucket);
    request.setRequestHeader('X-Requested-With', 'XMLHttpRequest');
    let stalled = 0;
    const answer = new Promise<void>((resolve, reject) => {
      const restartTimeout = () => {
        clearTimeout(stalled);
        stalled = window.setTimeout(() => {
          reject('The upload has stalled');
          request.abort();
        }, STANDSTILL);
      };
      request.upload.onprogress = request.onprogress = (event) => {
        restartTimeout();
        this.getProgress(event);
      };
      request.onload = () => {
        // Other replies don't come from the storage: a hotel's sign-in page has status 200.
        if (request.status === STORED) {
          resolve();
          return;
        }
        // The permission to store the file may have expired.
        this.target = undefined;
        reject(`The storage answered ${request.status}`);
      };
      request.onerror = () => reject(request.responseText);
      request.onabort = () => reject('aborted');
      request.send(form);
    });
    return answer.finally(() => clearTimeout(stalled));
  }

  getProgress({ lengthComputable, loaded, total }: ProgressEvent): void {
    if (lengthComputable && total > 0) this.netWorkProgress.set(loaded / total);
  }

  // --- Registering the file -----------------------------------------------------------------

  /** Tells the server that the file is stored. Resolves with the updated item. */
  async updateRow(reply: AwsSetUpReply): Promise<CustomPracticeBean | SessionEntityBean> {
    const path = `${reply.theDirectoryKey}/${this.eachFileName}`;
    const row = await (this.kvFileType === 'sketch'
      ? this.registerMedia(path)
      : this.registerDocument(path));
    this.chainProgress = 'finalized';
    this.uploadStatus.set('complete');
    return row;
  }

  private async registerMedia(path: string): Promise<CustomPracticeBean> {
    if (!this.sketch) throw new Error('The file has no row');
    const sketch = await this.registration.registerMedia(this, this.sketch, path);
    this.chainProgress = 'updatedRow';
    return sketch;
  }

  private async registerDocument(path: string): Promise<SessionEntityBean> {
    if (!this.session) throw new Error('The file has no row');
    const saved = await this.registration.registerDocument(this.session.sessionEntityId, path);
    this.chainProgress = 'updatedRow';
    const isPdf = this.mimeType.includes('pdf');
    this.session = isPdf ? await this.registration.drawPages(this, saved, path) : saved;
    return this.session;
  }

  /** Registers a picture or video by a request instead of the live connection. */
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
