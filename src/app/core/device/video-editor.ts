import { Capacitor, registerPlugin } from '@capacitor/core';

interface VideoEditorPlugin {
  /** Reads the size of a video on the phone. */
  getVideoInfo(video: { fileUri: string }): Promise<{ width?: number; height?: number }>;
  /** Writes a smaller copy; resolves to its path. */
  transcodeVideo(order: TranscodeOrder): Promise<{ outputPath: string }>;
}

interface TranscodeOrder {
  fileUri: string;
  outputFileName: string;
  outputFileType: 'quicktime';
  width: number;
  height: number;
  fps: number;
  maintainAspectRatio: boolean;
  optimizeForNetworkUse: boolean;
  saveToLibrary: boolean;
  deleteInputFile: boolean;
}

const plugin = registerPlugin<VideoEditorPlugin>('VideoEditor');

/** Without the plugin, a video's size is unknown and the video is uploaded unchanged. */
export const videoEditor: VideoEditorPlugin = {
  getVideoInfo: async (video) =>
    Capacitor.isPluginAvailable('VideoEditor') ? plugin.getVideoInfo(video) : {},
  transcodeVideo: (order) => plugin.transcodeVideo(order),
};
