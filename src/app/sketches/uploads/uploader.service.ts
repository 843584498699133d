import { inject, Service } from '@angular/core';
import { BehaviorSubject, filter, firstValueFrom, map, type Observable, timeout } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { keepAwake } from '../../core/device/awake';
import { isNativeApp } from '../../core/device/platform';
import { announceWork } from '../../core/device/tabs';
import type { Values } from '../../core/http/query';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { SETTINGS } from '../../core/settings';
import type { Sport } from '../../core/sports/sport-definition';
import { WebsocketService } from '../../live/websocket.service';
import { OverlayService } from '../../ui/modal/overlay.service';
import { ArrivedFilesService } from '../arrived-files.service';
import type { KvFileType } from './file-kinds';
import { TIMEOUT_MS } from './registration';
import { UploadFailures } from './upload-failures.service';
import { UploadFile } from './upload-file';
import type { UploadConnections } from './upload-roads';
import { UploadToolsService } from './upload-tools.service';
import { VideoShrinker } from './video-shrinker.service';

const GONE = ['complete', 'aborted'];
/** How long the server usually needs for the pictures of an upload, in ms. */
const PICTURES_MS = 10_000;

/** Manages all uploads: waiting, running and failed ones. */
@Service()
export class UploaderService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly socket = inject(WebsocketService);
  private readonly settings = inject(SETTINGS);
  private readonly overlays = inject(OverlayService);
  private readonly failures = inject(UploadFailures);
  private readonly shrinker = inject(VideoShrinker);
  private readonly tools = inject(UploadToolsService);
  private readonly arrived = inject(ArrivedFilesService);

  /**
   * Files in the order in which they were picked. Absent until one is picked, and after the list
   * was cleared.
   */
  private readonly pending = new BehaviorSubject<UploadFile[] | undefined>(undefined);
  /** Running uploads, which must not be sent twice. */
  private readonly running = new Set<UploadFile>();
  private readonly bucket = `${this.settings.cloudStorage}/${this.settings.uploadBucket}/`;
  private hasEnded = false;

  constructor() {
    this.account.signingOut.subscribe(() => this.end());
    // Unsent files and running uploads end with the page, so the browser asks before closing it.
    addEventListener('beforeunload', (event) => {
      if (this.running.size || this.pending.value?.length) event.preventDefault();
    });
  }

  /** Clears the list and stops running uploads. */
  private end(): void {
    this.hasEnded = true;
    this.rmAllFromPending();
    for (const { xhr } of this.running) xhr?.abort();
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

  /**
   * Emits the files for a folder. Those without one arrive in the user's own. Folder ids may be
   * numbers, or texts from addresses.
   */
  getFolderPendingUploads(folderId: number | string): Observable<UploadFile[] | undefined> {
    const folderOf = ({ sessionFolderId, user }: UploadFile) => sessionFolderId || user.user?.psfId;
    return this.pending.pipe(
      map((list) => list?.filter((file) => Number(folderOf(file)) === Number(folderId))),
    );
  }

  // --- Picking ------------------------------------------------------------------------------

  async dropHandler(event: DragEvent, folderId?: number): Promise<void> {
    event.preventDefault();
    const { items, files } = event.dataTransfer ?? {};
    // Read the files before the first await: the browser clears the list then.
    const dropped = items
      ? [...items].filter(({ kind }) => kind === 'file').map((item) => item.getAsFile())
      : [...(files ?? [])];
    await this.addPicked(dropped, folderId);
  }

  async filesSelected(event: Event, folderId?: number): Promise<void> {
    await this.addPicked([...((event.target as HTMLInputElement).files ?? [])], folderId);
  }

  /** Adds files, and photos by their address. */
  private async addPicked(picked: (File | string | null)[], folderId?: number): Promise<void> {
    // Empty if the user has signed out.
    if (!(await this.getCurrentSport()).sportCodeId) return;
    const uploads: UploadFile[] = [];
    const refused: string[] = [];
    for (const one of picked) {
      if (!one) continue;
      const upload = await (typeof one === 'string'
        ? this.getKvFile(undefined, one, folderId)
        : this.getKvFile(one, undefined, folderId));
      try {
        await upload.getMimeType();
        if (!upload.size) throw new Error('The file is empty');
        // The server may already have an item for it.
        const listed = this.pending.value?.find((other) => other.isLike(upload));
        if (listed) {
          upload.resetPreview();
          // The browser may no longer be allowed to read the former file. Phones have a copy.
          if (!listed.blobUri) listed.file = upload.file;
          if (!this.running.has(listed)) listed.uploadStatus.set('notStarted');
          uploads.push(listed);
          continue;
        }
        upload.blobbing.set(0);
        await this.tools.writeBlob(upload);
        upload.blobbing.set(1);
        uploads.push(upload);
      } catch (error) {
        console.log('Not taken:', error);
        upload.resetPreview();
        refused.push(upload.name);
      }
    }
    if (uploads.length) await this.addFilesToPending(uploads);
    if (refused.length) this.failures.showRefused(refused);
  }

  async camPluginSelected(photo: string, folderId?: number): Promise<void> {
    await this.addPicked([photo], folderId);
  }

  async getKvFile(file?: File, photo?: string, folderId?: number): Promise<UploadFile> {
    const { sportCodeId } = await this.getCurrentSport();
    if (!sportCodeId) throw new Error('Get Sport Fail');
    return new UploadFile({
      ...this.connections,
      user: this.account.currentUser(),
      selectedSportId: sportCodeId,
      onDevice: isNativeApp(),
      file,
      cameraPhoto: photo,
      sessionFolderId: folderId,
    });
  }

  private readonly connections: UploadConnections = {
    getApiCall: async <T>(path: string, fields: Values, type: 'json' | 'text') => {
      if (this.hasEnded) throw new Error('The user has signed out');
      const options = { responseType: type, noCache: true, timeoutMs: TIMEOUT_MS };
      const { body } = await firstValueFrom(this.api.getApiData<T>(path, fields, options));
      if (this.hasEnded) throw new Error('The user has signed out');
      return body;
    },
    wsPush: (call) => this.socket.push(call),
    bucket: this.bucket,
    accessKeyId: this.settings.uploadAccessKeyId,
  };

  /**
   * Every file belongs to a sport, so asks for one until there is one. Resolves to an empty record
   * only if the user signs out.
   */
  async getCurrentSport(): Promise<Sport> {
    const sport = await firstValueFrom(this.account.sportService.currentSport);
    if (sport.sportCodeId || this.hasEnded) return sport;
    const { ChangeSportComponent } = await import('../../account/sports/change-sport.component');
    await this.overlays.open({ component: ChangeSportComponent, cssClass: 'changeSportPop' });
    return this.getCurrentSport();
  }

  // --- The list -----------------------------------------------------------------------------

  async addFileToPending(upload: UploadFile): Promise<void> {
    await this.addFilesToPending([upload]);
  }

  async addFilesToPending(uploads: UploadFile[]): Promise<void> {
    await Promise.all(uploads.map((upload) => this.sanitizeBlobPreview(upload)));
    const others = this.pending.value?.filter((upload) => !uploads.includes(upload)) ?? [];
    this.pending.next([...others, ...uploads]);
  }

  /** Gives a file an icon if it has no preview. */
  async sanitizeBlobPreview(upload: UploadFile): Promise<void> {
    await upload.getMimeType();
    if (!upload.preview()) await upload.getFallBackIcon();
  }

  async rmFileFromPending(upload: UploadFile): Promise<void> {
    await this.tools.rmTempBlob(upload);
    upload.resetPreview();
    this.pending.next(this.pending.value?.filter(({ uuid }) => uuid !== upload.uuid));
  }

  /** Running uploads continue in the background. */
  rmAllFromPending(): void {
    this.rmUnsentFromPending();
    for (const upload of this.pending.value ?? []) upload.resetPreview();
    this.pending.next(undefined);
  }

  /** Removes all files that are not being sent. */
  rmUnsentFromPending(): void {
    this.failures.forget();
    const running: UploadFile[] = [];
    for (const upload of this.pending.value ?? []) {
      if (this.running.has(upload)) {
        running.push(upload);
        continue;
      }
      upload.resetPreview();
      void this.tools.rmTempBlob(upload);
    }
    this.pending.next(running.length ? running : undefined);
  }

  // --- Sending ------------------------------------------------------------------------------

  isSending(upload: UploadFile): boolean {
    return this.running.has(upload);
  }

  /** Sends all waiting and failed files. Resolves when each has been sent or has failed. */
  async uploadAllFiles(kvFileType?: KvFileType): Promise<UploadFile[] | undefined> {
    this.failures.forget();
    const waiting = this.pending.value?.filter(
      (upload) => !this.running.has(upload) && (!kvFileType || upload.kvFileType === kvFileType),
    );
    const work = Promise.all(waiting?.map((upload) => this.run(upload)) ?? []);
    void announceWork(work);
    void keepAwake(work);
    await work;
    return waiting;
  }

  private async run(upload: UploadFile): Promise<void> {
    this.running.add(upload);
    upload.uploadStatus.set('notStarted');
    try {
      await this.shrinker.csTranscodeVideo(upload);
      await upload.updateRow(await upload.upload());
      void this.announceUpload(upload);
      await this.rmFileFromPending(upload);
    } catch (error) {
      if (!upload.lastError()) {
        console.log('Not uploaded:', error);
        upload.lastError.set('The upload failed');
      }
      if (upload.uploadStatus() !== 'aborted') upload.uploadStatus.set('error');
      upload.csTranscode.set(1);
      upload.netWorkProgress.set(0);
      this.running.delete(upload);
      await this.keepFailed(upload);
    } finally {
      this.running.delete(upload);
    }
  }

  private async announceUpload(upload: UploadFile): Promise<void> {
    const { name, session, sessionFolderId: wanted } = upload;
    const item = session ?? (await this.readItem(upload));
    if (!item) return;
    // The live connection reports the file, too, but some networks block it.
    if (session) this.arrived.announce(session);
    else {
      this.arrived.announceItem(item as CustomPracticeBean);
      void this.lookForPictures(upload, item as CustomPracticeBean);
    }
    if (wanted && Number(item.sessionFolderId) !== Number(wanted))
      this.failures.showOtherFolder(name);
  }

  /**
   * Reads the item again when its pictures should be ready, unless the live connection reports
   * them.
   */
  private async lookForPictures(upload: UploadFile, { customPracticeId }: CustomPracticeBean) {
    const finished = this.arrived.files.pipe(
      filter(({ sketch, status }) => !!sketch && ['Resized', 'Done'].includes(status)),
      filter(({ sketch }) => sketch?.customPracticeId === customPracticeId),
      timeout(PICTURES_MS),
    );
    if (await firstValueFrom(finished).catch(() => undefined)) return;
    const item = await this.readItem(upload);
    if (item) this.arrived.announceItem(item);
  }

  private async readItem({ sketch }: UploadFile): Promise<CustomPracticeBean | undefined> {
    const query = { cpId: sketch?.customPracticeId, fw: 'js' };
    const item = await this.connections
      .getApiCall<CustomPracticeBean>('/drills/JSON/CustomPractice.do', query, 'json')
      .catch(() => undefined);
    return item?.customPracticeId ? item : undefined;
  }

  private async keepFailed(upload: UploadFile): Promise<void> {
    if (this.hasEnded) {
      await this.tools.rmTempBlob(upload);
      return;
    }
    // Files can be sent again only from the list, which may have been cleared meanwhile.
    if (!this.pending.value?.includes(upload)) await this.addFileToPending(upload);
    void this.showFailure(upload);
  }

  private async showFailure({ name }: UploadFile): Promise<void> {
    if (await this.failures.show(name)) void this.uploadAllFiles();
  }
}
