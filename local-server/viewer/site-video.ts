import { Reply } from '../action.ts';
import { videoClip } from './video-stills.ts';

/**
 * Stands in for the video site's embedded player: a sample video with the browser's own controls.
 */
export function siteVideoPage(id: string, options: URLSearchParams): Reply {
  const clip = /^[\w-]+$/.test(id) ? videoClip(id).name : undefined;
  if (!clip) return new Reply('', 404);
  const flags = ['autoplay', 'mute'].filter((name) => options.get(name) === '1');
  const attributes = flags.map((name) => (name === 'mute' ? 'muted' : name)).join(' ');
  const page = `<!doctype html>
<title>Video</title>
<style>html, body { height: 100%; margin: 0; background: #000 } video { width: 100%; height: 100% }</style>
<video controls playsinline ${attributes} src="/uploads/films/${clip}/film.mp4"></video>
<script src="/embed/player.js"></script>`;
  return new Reply(page, 200, {
    'content-type': 'text/html; charset=utf-8',
    'content-security-policy': "default-src 'self'; style-src 'unsafe-inline'",
  });
}

/**
 * Exchanges messages with the surrounding page as the video site does: receives commands and
 * reports the player's state.
 */
export const siteVideoScript = `const video = document.querySelector('video');
let listener;
function sendState() {
  const info = { playerState: video.ended ? 0 : video.paused ? 2 : 1, muted: video.muted };
  listener?.source.postMessage(JSON.stringify({ event: 'infoDelivery', info }), listener.origin);
}
for (const event of ['play', 'pause', 'ended', 'volumechange']) video.addEventListener(event, sendState);
addEventListener('message', (message) => {
  const { event, func, method } = JSON.parse(message.data);
  if (event === 'listening') { listener = message; sendState(); }
  if (func === 'pauseVideo' || method === 'pause') video.pause();
});
`;
