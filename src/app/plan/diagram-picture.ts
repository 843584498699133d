import type { Settings } from '../core/settings';
import { asOf, filmId } from '../ui/sketch-picture';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { PracticeVariantBean } from './practice-variant';
import type { SessionPracticeBean } from './session-plan';

type Hosts = Pick<Settings, 'mainServer' | 'mediaHost' | 'chatProduct' | 'videoStills'>;

/** The user's item in a diagram. The server sends its id alone where its author keeps it from this user. */
export function shownItem({
  customPractice,
}: Pick<SessionPracticeBean, 'customPractice'>): CustomPracticeBean | undefined {
  const { customPracticeId: _id, ...content } = customPractice ?? {};
  const isShown = Object.values(content).some((value) => value !== undefined);
  return isShown ? (customPractice ?? undefined) : undefined;
}

/** The address of a diagram's picture on a plan's page; empty when the entry has none. */
export function diagramPicture(
  { practiceVariant, customPractice, externalFile, externalFileType }: SessionPracticeBean,
  hosts: Hosts,
  /** The library's own rule: `ThumbnailService.buildImageUrl`. */
  drillPicture: (drill: PracticeVariantBean) => string | undefined,
): string {
  if (practiceVariant) return drillPicture(practiceVariant) ?? '';
  if (customPractice) return itemPicture(customPractice, hosts);
  return externalFileType === 'youtube' && externalFile ? filmStill(externalFile, hosts) : '';
}

function itemPicture(item: CustomPracticeBean, hosts: Hosts): string {
  const film = item.externalId && filmId(item.externalId);
  if (film) return filmStill(film, hosts);
  if (!item.imageSource) return '';
  const path = item.imageSource.replace(/^\/?/, '/');
  const isUpload = path.startsWith('/thumbnail/upload/users');
  const host = isUpload ? hosts.mediaHost : hosts.chatProduct;
  return asOf((item.customType === 'ANIM' ? hosts.mainServer : host) + path, item);
}

const filmStill = (id: string, { videoStills }: Hosts): string => `${videoStills}/vi/${id}/0.jpg`;
