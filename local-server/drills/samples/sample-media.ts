/*
 * Builds the media part of a sample drill from the list of generated or stored clips, so that size
 * and sound come from one place. `video` and `libraryVideo` both go through `clipOf` and differ in
 * how the film is found: by a path or by a file name.
 */
import { CLIP_SECONDS, type SampleClip, sampleClips } from '../../samples/media/clips.ts';
import type { DrillMedia } from './sample-drill.ts';

/**
 * Throws on an unknown name instead of returning undefined. The drill lists call this while their
 * modules load, so a misspelt clip shows up at the start and not when somebody opens the drill.
 */
function clipOf(name: string): SampleClip {
  const clip = sampleClips.find((one) => one.name === name);
  if (!clip) throw new Error(`There is no clip ${name}.`);
  return clip;
}

/** An uploaded video. */
export function video(name: string): DrillMedia {
  const { width, height, hasSound } = clipOf(name);
  // The size is given as twice that of the clip, so a clip of 320 by 180 is reported as 640 by
  // 360; `libraryVideo` passes the size on unchanged. The duration is text because `DrillMedia`
  // wants a string.
  return {
    fileType: 'AWSU',
    externalFilePath: `/uploads/films/${name}/film.mp4`,
    width: width * 2,
    height: height * 2,
    videoDuration: String(CLIP_SECONDS),
    videoAudio: hasSound,
  };
}

/** A video of the library, found by its file name. */
export function libraryVideo(name: string): DrillMedia {
  const { width, height, hasSound } = clipOf(name);
  return {
    fileType: 'VMP4',
    fileName: name,
    width,
    height,
    videoDuration: String(CLIP_SECONDS),
    videoAudio: hasSound,
    hasMp4: true,
  };
}

/** The drill's diagram as an animation. */
export const animation: DrillMedia = { fileType: '0', hasSvg: true };
