/*
 * Transcodes a picked video on the device and swaps the result into the same PickedFile, whose
 * address, file and flag change in place. The signals csTranscode and blobbing go from 0 to 1
 * around the two slow steps, the transcoding and the reading of its output.
 */
import { inject, Service } from '@angular/core';
import { isNativeApp } from '../../core/device/platform';
import { videoEditor } from '../../core/device/video-editor';
import { sentVideoSize } from './file-kinds';
import type { PickedFile } from './picked-file';
import { UploadToolsService } from './upload-tools.service';

/** Shrinks videos on the phone before they are uploaded. */
@Service()
export class VideoShrinker {
  private readonly tools = inject(UploadToolsService);

  /** Shrinks a video in the phone app. Resolves to true if it did so now. */
  async csTranscodeVideo(upload: PickedFile): Promise<boolean> {
    const isVideo = (await upload.getMimeType()).includes('video');
    // A repeated call for a video that is already shrunk ends here, before any native call.
    if (!isNativeApp() || !isVideo || upload.isShrunk) return false;
    const { blobUri } = upload;
    if (!blobUri) throw new Error('CS transcode with !fileUpload.uri');
    const { width, height } = await videoEditor.getVideoInfo({ fileUri: blobUri });
    // The target size is computed from both sides. The upload is still unchanged here, so the
    // original stays usable.
    if (!width || !height) {
      console.log('! vid info');
      return false;
    }
    upload.csTranscode.set(0);
    const { outputPath } = await videoEditor.transcodeVideo({
      fileUri: blobUri,
      outputFileName: `${Date.now()}-${upload.uuid}`,
      outputFileType: 'quicktime',
      ...sentVideoSize(width, height),
      fps: 30,
      maintainAspectRatio: true,
      optimizeForNetworkUse: true,
      saveToLibrary: false,
      deleteInputFile: true,
    });
    upload.csTranscode.set(1);
    // The original copy was deleted.
    upload.blobUri = outputPath;
    upload.blobbing.set(0);
    upload.file = await this.tools.readBlob(outputPath);
    upload.isShrunk = true;
    upload.blobbing.set(1);
    return true;
  }
}
