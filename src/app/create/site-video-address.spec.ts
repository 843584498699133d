/*
 * Checks which forms of YouTube address lead to a video's id.
 */
import { expect, it } from 'vitest';
import { videoIn } from './site-video-address';

// The id contains "_" and "-", and in the first row it follows another parameter. A channel's
// address has no video.
it.each([
  ['https://www.youtube.com/watch?app=desktop&v=dQ4_9-xZa1b&t=3', 'dQ4_9-xZa1b'],
  ['https://youtu.be/dQ4_9-xZa1b?si=x', 'dQ4_9-xZa1b'],
  ['https://www.youtube.com/shorts/dQ4_9-xZa1b', 'dQ4_9-xZa1b'],
  ['https://www.youtube.com/live/dQ4_9-xZa1b?feature=share', 'dQ4_9-xZa1b'],
  ['https://www.youtube.com/@coach', undefined],
])('finds the video in %s', (address, videoId) => {
  expect(videoIn(address)).toBe(videoId);
});
