import { inject, Service } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { BehaviorSubject, firstValueFrom, map, type Observable } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { ownerOf } from '../../account/user-record';
import { announceWork } from '../../core/device/tabs';
import { ApiService } from '../../core/api.service';
import { isNativeApp } from '../../core/device/platform';
import { videoEditor } from '../../core/device/video-editor';
import type { Values } from '../../core/http/query';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { SETTINGS } from '../../core/settings';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { ToastService } from '../../core/toast.service';
import { WebsocketService } from '../../live/websocket.service';
import { AppWsMethod } from '../../live/ws-method';
import { ArrivedFilesService } from '../arrived-files.service';
import { type KvFileType, sentFilmSize } from './file-kinds';
import { type AwsSetUpReply, UploadFile, type UploadRoads } from './upload-file';
import { UploadToolsService } from './upload-tools.service';

const GONE = ['complete', 'aborted'];
const FAILURE = 'upload-failure-';

/** Owns the uploads of the app: what was picked, what is under way, what failed. */
@Service()
export class UploaderService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly socket = inject(WebsocketService);
  private readonly settings = inject(SETTINGS);
  private readonly modals = inject(ModalController);
  private readonly toasts = inject(ToastService);
  private readonly tools = inject(UploadToolsService);
  private readonly arrived = inject(ArrivedFilesService);

  /** In the order of picking; absent until something is picked, and after the list was thrown away. */
  private readonly pending = new BehaviorSubject<UploadFile[] | undefined>(undefined);
  /** A second "Upload" must not send the same file again. */
  private readonly underWay = new Set<UploadFile>();
  /** The names that the user is being told. */
  private failures: string[] = [];
  private readonly bucket = `${this.settings.cloudStorage}/${this.settings.uploadBucket}/`;
  private owner = '';

  constructor() {
    this.account.loggedInUser.subscribe((user) => this.changeHands(ownerOf(user)));
    // What is under way ends with the page: the browser asks first.
    addEventListener('beforeunload', (event) => {
      if (this.underWay.size) event.preventDefault();
    });
  }

  /** What one user or pupil has picked is not for the next, nor sent in their name. */
  private changeHands(owner: string): void {
    if (owner === this.owner) return;
    this.owner = owner;
    this.rmAllFromPending();
    for (const { xhr } of this.underWay) xhr?.abort();
  }

  getPendingUploads(kvFileType?: KvFileType): Observable<UploadFile[] | undefined> {
    return this.pending.pipe(
      map((list) =>
        list?.filter(
          (file) =>
            !GONE.includes(file.uploadStatus()) && (!kvFileType || file.kvFileType === kvFileType),
        ),
      ),
    );
  }

  /** Folder ids come as numbers and as texts of addresses. */
  getFolderPendingUploads(folderId: number | string): Observable<UploadFile[] | undefined> {
    return this.pending.pipe(
      map((list) => list?.filter((file) => Number(file.sessionFolderId) === Number(folderId))),
    );
  }

  // --- Picking ------------------------------------------------------------------------------

  async dropHandler(event: DragEvent, folderId?: number): Promise<void> {
    event.preventDefault();
    const { items, files } = event.dataTransfer ?? {};
    // The browser forgets the dropped items once this function waits.
    const dropped = items
      ? [...items].filter(({ kind }) => kind === 'file').map((item) => item.getAsFile())
      : [...(files ?? [])];
    await this.addPicked(dropped, folderId);
  }

  async filesSelected(event: Event, folderId?: number): Promise<void> {
    await this.addPicked([...((event.target as HTMLInputElement).files ?? [])], folderId);
  }

  private async addPicked(files: (File | null)[], folderId?: number): Promise<void> {
    const uploads: UploadFile[] = [];
    for (const file of files) {
      if (!file) continue;
      const upload = await this.getKvFile(file, undefined, folderId);
      upload.blobbing.set(0);
      await this.tools.writeBlob(upload, upload.file);
      upload.blobbing.set(1);
      uploads.push(upload);
    }
    if (uploads.length) await this.addFilesToPending(uploads);
  }

  async camPluginSelected(photo: string, folderId?: number): Promise<void> {
    await this.addFileToPending(await this.getKvFile(undefined, photo, folderId));
  }

  async getKvFile(file?: File, photo?: string, folderId?: number): Promise<UploadFile> {
    const { sportCodeId } = await this.getCurrentSport();
    if (!sportCodeId) throw new Error('Get Sport Fail');
    return new UploadFile({
      ...this.roadsOf(this.owner),
      owner: this.owner,
      // The record itself is edited in place when another pupil has their turn.
      user: { ...this.account.currentUser() },
      selectedSportId: sportCodeId,
      onDevice: isNativeApp(),
      file,
      cameraPhoto: photo,
      sessionFolderId: folderId,
    });
  }

  /** They end with the owner's turn: no step is taken in the session of the next. */
  private roadsOf(owner: string): UploadRoads {
    const check = () => {
      if (owner !== this.owner) throw new Error('Somebody else has signed in');
    };
    return {
      getApiCall: async <T>(path: string, fields: Values, type: 'json' | 'text') => {
        check();
        const request = this.api.getApiData<T>(path, fields, { responseType: type, noCache: true });
        const { body } = await firstValueFrom(request);
        check();
        return body;
      },
      wsPush: (call) => {
        check();
        this.socket.push(call);
      },
      bucket: this.bucket,
      accessKeyId: this.settings.uploadAccessKeyId,
    };
  }

  /** Asks until there is one: every file belongs to a sport. */
  async getCurrentSport(): Promise<SportDefinition> {
    for (;;) {
      const sport = await firstValueFrom(this.account.sportService.currentSport);
      if (sport.sportCodeId) return sport as SportDefinition;
      const { ChangeSportComponent } = await import('../../account/sports/change-sport.component');
      const modal = await this.modals.create({
        component: ChangeSportComponent,
        cssClass: 'changeSportPop',
      });
      await modal.present();
      await modal.onDidDismiss();
    }
  }

  // --- The list -----------------------------------------------------------------------------

  async addFileToPending(upload: UploadFile): Promise<void> {
    await this.addFilesToPending([upload]);
  }

  async addFilesToPending(uploads: UploadFile[]): Promise<void> {
    await Promise.all(uploads.map((upload) => this.sanitizeBlobPreview(upload)));
    this.pending.next([...(this.pending.value ?? []), ...uploads]);
  }

  /** Gives a file its picture: its own, that of its copy on the phone, or an icon. */
  async sanitizeBlobPreview(upload: UploadFile): Promise<void> {
    await upload.getMimeType();
    if (!upload.preview() && upload.blobSrc) upload.preview.set(upload.blobSrc);
    if (!upload.preview()) await upload.getFallBackIcon();
  }

  async rmFileFromPending(upload: UploadFile): Promise<void> {
    await this.tools.rmTempBlob(upload);
    upload.resetPreview();
    this.pending.next(this.pending.value?.filter(({ uuid }) => uuid !== upload.uuid));
  }

  /** What was sent before is no list to go on with. */
  forgetEmptyList(): void {
    if (!this.pending.value?.length) this.pending.next(undefined);
  }

  /** What is under way goes on, unseen. */
  rmAllFromPending(): void {
    this.forgetFailures();
    for (const upload of this.pending.value ?? []) {
      upload.resetPreview();
      if (!this.underWay.has(upload)) void this.tools.rmTempBlob(upload);
    }
    this.pending.next(undefined);
  }

  // --- Sending ------------------------------------------------------------------------------

  /** Sends all that waits, what failed before included; resolves when each has ended either way. */
  async uploadAllFiles(kvFileType?: KvFileType): Promise<UploadFile[] | undefined> {
    this.forgetFailures();
    const list = await firstValueFrom(this.getPendingUploads(kvFileType));
    const waiting = list?.filter((upload) => !this.underWay.has(upload));
    const work = Promise.all(waiting?.map((upload) => this.run(upload)) ?? []);
    void announceWork(work);
    await work;
    return waiting;
  }

  private async run(upload: UploadFile): Promise<void> {
    this.underWay.add(upload);
    upload.uploadStatus.set('notStarted');
    try {
      await this.csTranscodeVideo(upload);
      await upload.updateRow(await upload.upload());
      // The live connection tells of all others.
      const { session, mimeType } = upload;
      if (session && !mimeType.includes('pdf')) this.arrived.announce(session);
      await this.rmFileFromPending(upload);
    } catch (error) {
      if (!upload.lastError()) {
        console.log('Not uploaded:', error);
        upload.lastError.set('The upload failed');
      }
      if (upload.uploadStatus() !== 'aborted') upload.uploadStatus.set('error');
      upload.csTranscode.set(1);
      upload.netWorkProgress.set(0);
      this.underWay.delete(upload);
      await this.keepFailed(upload);
    } finally {
      this.underWay.delete(upload);
    }
  }

  private async keepFailed(upload: UploadFile): Promise<void> {
    if (upload.owner !== this.owner) {
      await this.tools.rmTempBlob(upload);
      return;
    }
    // The list may have been thrown away meanwhile; only from there it is sent again.
    if (!this.pending.value?.includes(upload)) await this.addFileToPending(upload);
    void this.tellFailure(upload);
  }

  /** Nothing else shows that a file never came: this stays until it is read. */
  private async tellFailure({ name }: UploadFile): Promise<void> {
    this.failures.push(name);
    const [names, former] = [this.failures.join(', '), this.failures.length - 1];
    if (former) this.toasts.takeBack(FAILURE + former);
    const header = former ? 'These files were not uploaded' : 'This file was not uploaded';
    const again = await this.toasts.offer(names, header, 'Try again', FAILURE + (former + 1));
    if (again) void this.uploadAllFiles();
  }

  private forgetFailures(): void {
    if (this.failures.length) this.toasts.takeBack(FAILURE + this.failures.length);
    this.failures = [];
  }

  /** Phones send films in a smaller size; true when this one has just been shrunk. */
  async csTranscodeVideo(upload: UploadFile): Promise<boolean> {
    const isFilm = (await upload.getMimeType()).includes('video');
    if (!isNativeApp() || !isFilm || upload.isShrunk) return false;
    const { blobUri } = upload;
    if (!blobUri) throw new Error('CS transcode with !fileUpload.uri');
    const { width, height } = await videoEditor.getVideoInfo({ fileUri: blobUri });
    if (!width || !height) {
      console.log('! vid info');
      return false;
    }
    upload.csTranscode.set(0);
    const { outputPath } = await videoEditor.transcodeVideo({
      fileUri: blobUri,
      outputFileName: String(Date.now()),
      outputFileType: 'quicktime',
      ...sentFilmSize(width, height),
      fps: 30,
      maintainAspectRatio: true,
      optimizeForNetworkUse: true,
      saveToLibrary: false,
      deleteInputFile: true,
    });
    upload.csTranscode.set(1);
    upload.blobbing.set(0);
    upload.file = await this.tools.readBlob(outputPath, outputPath.split('/').pop() ?? '');
    upload.isShrunk = true;
    upload.blobbing.set(1);
    return true;
  }

  // --- Afterwards ---------------------------------------------------------------------------

  /** The address at which a stored document can be opened for a while; nothing without a document. */
  getTempUrlForSessionPdf(
    pdfUrl: string | undefined,
    fileName: string,
  ): Observable<{ expiringUrl: string }> | undefined {
    if (!pdfUrl) {
      console.log('Not PDF URL to use to get expiring link');
      return undefined;
    }
    const isStored = pdfUrl.startsWith(this.settings.cloudStorage);
    const address = pdfUrl.includes('sessionUploads') && !isStored ? this.bucket + pdfUrl : pdfUrl;
    const query = { ex: 15, pdfUrl: address, wantedDownloadFileName: fileName };
    return this.api.getKv('/drills/Newsletter/GetPdfEmbedableTempUrl.do', query);
  }

  /** Has the server convert an uploaded film again. */
  async retranscode(
    sketch: CustomPracticeBean,
    removeWatermark: boolean,
    keepAudio: boolean,
  ): Promise<void> {
    const { user } = this.account.currentUser();
    const action = isNativeApp() ? 'MobileTranscodeVideo' : 'DesktopTranscodeVideo';
    const query = {
      cpId: sketch.customPracticeId,
      fileType: sketch.mimeType,
      modifiedTime: sketch.modified,
      sendLog: false,
      sendToVarden: false,
      sendToCorlis: false,
      sendToTobren: false,
      un: user?.userName,
      title: sketch.title,
      efp: sketch.externalFilePath,
      overwriteExisting: true,
      uaId: user?.userAccountId,
      keepAudio,
      removeWatermark,
    };
    const reply = await firstValueFrom(
      this.api.getKv(`/drills/Sketch/${action}.do`, query, { ttl: 0 }),
    );
    console.log('Converted again:', reply);
  }

  /** Asks for an upright film to be laid into a wide frame. */
  async makeVideoLandscape(
    upload: UploadFile,
    { sketch, theDirectoryKey }: AwsSetUpReply,
    clientSideTranscode: boolean,
  ): Promise<void> {
    if (!(await upload.getMimeType()).includes('video')) return;
    if (!sketch?.customPracticeId) {
      console.log('Video, sketch not set up right...');
      return;
    }
    const { user, userProfile } = upload.user;
    const key = `${theDirectoryKey}/${upload.eachFileName}`;
    this.socket.push({
      method: AppWsMethod.makeVideoLandscape,
      appId: 'corvane',
      userAccountId: user?.userAccountId,
      userHash: user?.uniqueIdentifier,
      srcVideo: key.startsWith('standard') ? key : `standard${key}`,
      mimeType: upload.mimeType,
      userProfileId: userProfile?.userProfileId ?? -1,
      privateContent: true,
      customPracticeId: sketch.customPracticeId,
      makeThumbs: true,
      clientSideTranscode,
      title: upload.name,
      targetKey: this.settings.landscapeFilmKey,
      logAverage: true,
    });
  }
}
