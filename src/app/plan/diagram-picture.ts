import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { Settings } from '../core/settings';
import { withVersion, videoId, sketchPicture } from '../ui/sketch-picture';
import { htmlToText } from '../ui/texts';
import type { PracticeVariantBean } from './practice-variant';
import type { SessionPracticeBean } from './session-plan';

type Hosts = Pick<Settings, 'mainServer' | 'mediaHost' | 'chatProduct' | 'videoStills'>;

/**
 * Returns the user-made item in a diagram; nothing if its author hides it from this user, for whom
 * the server sends only its id.
 */
export function shownItem({
  customPractice,
}: Pick<SessionPracticeBean, 'customPractice'>): CustomPracticeBean | undefined {
  const { customPracticeId: _id, ...content } = customPractice ?? {};
  const isShown = Object.values(content).some((value) => value !== undefined);
  return isShown ? (customPractice ?? undefined) : undefined;
}

/** Returns the title of a diagram's drill or item; empty if it has none. */
export function diagramTitle({
  customPractice,
  practiceVariant,
  title,
}: Pick<SessionPracticeBean, 'customPractice' | 'practiceVariant' | 'title'>): string {
  const drill = practiceVariant?.practice?.practiceDetail?.practiceName;
  return htmlToText(drill ?? customPractice?.title ?? title);
}

/** Returns the address of a diagram's picture; empty if it has none. */
export function diagramPicture(
  { practiceVariant, customPractice, externalFile, externalFileType }: SessionPracticeBean,
  hosts: Hosts,
  /** Returns a library drill's picture, like `ThumbnailService.buildImageUrl`. */
  drillPicture: (drill: PracticeVariantBean) => string | undefined,
): string {
  if (practiceVariant) return drillPicture(practiceVariant) ?? '';
  if (customPractice) return itemPicture(customPractice, hosts);
  return externalFileType === 'youtube' && externalFile ? videoStill(externalFile, hosts) : '';
}

function itemPicture(item: CustomPracticeBean, hosts: Hosts): string {
  const video = item.externalId && videoId(item.externalId);
  if (video) return videoStill(video, hosts);
  // Older drawings only name their picture on the main host.
  if (!item.imageSource) return sketchPicture(item, hosts) ?? '';
  const file = item.imageSource.replace(/^\/?/, '/');
  const isUploadedVideo = item.customType === 'AWSU' && item.mimeType?.includes('video');
  // The file is the video itself; its picture is beside it.
  const path = isUploadedVideo ? file.replace(/[^/]*$/, 'a.png') : file;
  const isUpload = path.startsWith('/thumbnail/upload/users');
  const host = isUpload ? hosts.mediaHost : hosts.chatProduct;
  return withVersion((item.customType === 'ANIM' ? hosts.mainServer : host) + path, item);
}

const videoStill = (id: string, { videoStills }: Hosts): string => `${videoStills}/vi/${id}/0.jpg`;
