import { Capacitor, registerPlugin } from '@capacitor/core';

interface VideoEditorPlugin {
  /** Reads the size of a film on the phone. */
  getVideoInfo(film: { fileUri: string }): Promise<{ width?: number; height?: number }>;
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

/** Without the plugin, a film's size is unknown and the film is uploaded unchanged. */
export const videoEditor: VideoEditorPlugin = {
  getVideoInfo: async (film) =>
    Capacitor.isPluginAvailable('VideoEditor') ? plugin.getVideoInfo(film) : {},
  transcodeVideo: (order) => plugin.transcodeVideo(order),
};
