/**
 * The sample videos, drawn by `npm run clips`. This folder contains each of them as .mp4 (H.264)
 * and .webm (VP9), with a still as .jpg. The first one also has a playlist, .m3u8.
 */
export interface SampleClip {
  name: string;
  title: string;
  width: number;
  height: number;
  hasSound: boolean;
  /** Conversion isn't finished, so temporary addresses can't be given out. */
  isConverting?: boolean;
}

/** Length of every video in seconds. */
export const CLIP_SECONDS = 12;

export const sampleClips: readonly SampleClip[] = [
  { name: 'hockey-give-and-go', title: 'Give and go into the circle', width: 640, height: 360, hasSound: true },
  { name: 'football-third-player', title: 'Find the third player', width: 640, height: 360, hasSound: false, isConverting: true },
  { name: 'rugby-hands-along-the-line', title: 'Hands along the line', width: 480, height: 360, hasSound: true },
  { name: 'netball-shot', title: 'Catch, turn and shoot', width: 360, height: 640, hasSound: true },
  { name: 'football-slalom', title: 'Slalom with the ball', width: 640, height: 360, hasSound: true },
  { name: 'swimming-catch-up', title: 'Catch-up', width: 640, height: 360, hasSound: true },
  { name: 'swimming-fingertip-drag', title: 'Fingertip drag', width: 360, height: 640, hasSound: true },
  { name: 'swimming-one-arm', title: 'One arm', width: 640, height: 360, hasSound: false },
  { name: 'swimming-build-to-the-wall', title: 'Build to the wall', width: 640, height: 360, hasSound: false },
  { name: 'reel-availability', title: 'Who comes on Saturday?', width: 360, height: 640, hasSound: true },
  { name: 'reel-chat', title: 'The team talks', width: 360, height: 640, hasSound: true },
  { name: 'reel-payments', title: 'Season fees', width: 360, height: 640, hasSound: true },
]; // prettier-ignore
