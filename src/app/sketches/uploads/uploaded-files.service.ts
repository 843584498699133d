import { inject, Service } from '@angular/core';
import { firstValueFrom, map, type Observable } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { isNativeApp } from '../../core/device/platform';
import { lentBy } from '../../core/http/lent-addresses';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import { SETTINGS } from '../../core/settings';
import { WebsocketService } from '../../live/websocket.service';
import { AppWsMethod } from '../../live/ws-method';
import type { AwsSetUpReply, UploadFile } from './upload-file';

/**
 * Requests about uploaded files: temporary addresses of documents, and new conversions of videos.
 */
@Service()
export class UploadedFilesService {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly socket = inject(WebsocketService);
  private readonly settings = inject(SETTINGS);
  private readonly bucket = `${this.settings.cloudStorage}/${this.settings.uploadBucket}/`;

  /** Returns a temporary address for a stored document; nothing without a document. */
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
    const query = {
      ex: 15,
      pdfUrl: address,
      wantedDownloadFileName: downloadName(fileName, pdfUrl),
    };
    return this.api
      .getKv<{ expiringUrl: string }>('/drills/Newsletter/GetPdfEmbedableTempUrl.do', query)
      .pipe(map((reply) => lentBy(this.api.apiUrl, reply)));
  }

  /** Asks the server to convert an uploaded video again. */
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

  /** Asks the server to place an upright video in a wide frame. */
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

/** Returns a document's title as a file name, with the ending that it may have lost. */
export function downloadName(title: string, address: string): string {
  const name = title.replace(/[/\\]/g, '-').trim();
  const ending = /\.\w+$/.exec(address)?.[0] ?? '';
  const isComplete = !name || name.toLowerCase().endsWith(ending.toLowerCase());
  return isComplete ? name : name + ending;
}
