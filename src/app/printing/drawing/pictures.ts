import { fileAddress } from '../../core/http/own-addresses';
import type { Settings } from '../../core/settings';
import { bytesOf } from './letters';

type Hosts = Pick<Settings, 'mainServer' | 'mediaHost' | 'chatWebApp' | 'videoStills'>;

/** Pixels of a picture for each point on paper. */
const SHARPNESS = 2.5;
/** Longest wait for a picture, in ms; long, because many load at once over a phone's network. */
const TIMEOUT_MS = 120_000;

/**
 * Returns an address from which scripts may read the picture. Other hosts don't allow that, so
 * their pictures come through a proxy.
 */
export function readableAddress(address: string, hosts: Hosts): string {
  const isOwn = address.startsWith(new URL('assets/', document.baseURI).href);
  if (isOwn || address.startsWith('data:')) return address;
  const { host } = new URL(hosts.mediaHost);
  if (address.includes(host)) {
    const videos = `${hosts.mediaHost}/viewer/movies`;
    const named = address.startsWith(videos)
      ? address.replace(hosts.mediaHost, hosts.mainServer)
      : address;
    return `${hosts.chatWebApp}/corvane/proxy/imgProxy.jsp?imgURL=${named}`;
  }
  return address.startsWith(`${hosts.videoStills}/`)
    ? `${hosts.mainServer}/drills/i/v5/imageProxy.jsp?url=${address}`
    : address;
}

/** Returns the picture as the bytes of a JPEG; undefined if it can't be loaded. */
export async function loadPicture(
  address: string,
  width: number,
  hosts: Hosts,
): Promise<Uint8Array | undefined> {
  const picture = await readPicture(address, width, hosts);
  return picture ? bytesOf(picture) : undefined;
}

/**
 * Returns the picture as the data address of a JPEG, scaled down for `width`; undefined if it can't
 * be loaded.
 */
export async function readPicture(
  address: string,
  width: number,
  hosts: Hosts,
): Promise<string | undefined> {
  let local = '';
  try {
    const readable = fileAddress(address) && readableAddress(address, hosts);
    if (!readable) return undefined;
    const signal = AbortSignal.timeout(TIMEOUT_MS);
    const load = () => loadFile(fileAddress(readable), signal);
    local = URL.createObjectURL(await load().catch(load));
    const picture = new Image();
    picture.src = local;
    await picture.decode();
    return scaled(picture, width * SHARPNESS);
  } catch {
    return undefined;
  } finally {
    if (local) URL.revokeObjectURL(local);
  }
}

async function loadFile(address: string, signal: AbortSignal): Promise<Blob> {
  const reply = await fetch(address, { signal });
  if (!reply.ok) throw new Error(`${reply.status}`);
  return reply.blob();
}

function scaled(picture: HTMLImageElement, widest: number): string | undefined {
  const { naturalWidth, naturalHeight } = picture;
  if (!naturalWidth) return undefined;
  const width = Math.round(Math.min(widest, Math.max(naturalWidth, widest / 2)));
  const height = Math.max(1, Math.round((naturalHeight * width) / naturalWidth));
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  Object.assign(context, { fillStyle: 'white', imageSmoothingQuality: 'high' });
  context.fillRect(0, 0, width, height);
  context.drawImage(picture, 0, 0, width, height);
  return canvas.toDataURL('image/jpeg', 0.85);
}
