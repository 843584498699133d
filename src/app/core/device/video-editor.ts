import { Capacitor, registerPlugin } from '@capacitor/core';

interface VideoEditorPlugin {
  /** Reads a film of the phone. */
  getVideoInfo(film: { fileUri: string }): Promise<{ width?: number; height?: number }>;
  /** Writes a smaller copy; gives its path. */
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

/** A phone app without the plugin knows nothing of a film, which is then sent as it is. */
export const videoEditor: VideoEditorPlugin = {
  getVideoInfo: async (film) =>
    Capacitor.isPluginAvailable('VideoEditor') ? plugin.getVideoInfo(film) : {},
  transcodeVideo: (order) => plugin.transcodeVideo(order),
};
