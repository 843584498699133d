import type { IDrill } from '../../core/records/drill';
import { drillTitle } from '../../item/drill-fields';
import type { ContentItem, SlideKind } from '../../viewer/content-item';
import type { BotAttachment, BotVideo } from './bot-attachment';

const KINDS: Record<BotAttachment['type'], SlideKind> = {
  drill: 'DRILL',
  sessionPlan: 'SESSION',
  sketch: 'SKETCH',
  answer: 'QUESTION',
  youtube: 'SKETCH',
};

/** Returns a video of the video site as an item for the viewer. */
export function videoItem(video: BotVideo, sportCodeId: number | undefined): ContentItem {
  const externalId = JSON.stringify({ youtube: video.kvVidId });
  const content = { ...video, customType: 'youtubePreview', externalId, sportCodeId };
  return { contentType: 'SKETCH', content };
}

/** Returns the item behind a good link for the viewer. */
export function attachmentItem(
  { data, type }: BotAttachment,
  sportCodeId: number | undefined,
): ContentItem {
  if (type === 'youtube') return videoItem(data.content as BotVideo, sportCodeId);
  const content = type === 'answer' ? (data.content as { data?: unknown }).data : data.content;
  return { contentType: KINDS[type], content };
}

export function attachmentTitle({ data, type }: BotAttachment): string {
  if (type === 'drill') return drillTitle(data.content as IDrill);
  const content = data.content as { publicTitle?: string; title?: string } | undefined;
  return content?.publicTitle || content?.title || (type === 'youtube' ? 'Video' : '');
}
