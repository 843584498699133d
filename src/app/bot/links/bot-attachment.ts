import type { AnswerThread } from '../../answers/answer-thread';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import type { PlanSummary } from '../../plans/published-plan';
import type { SearchResultItem, WebVideoItem } from '../../search/search-results';

/** A film as the assistant's searches keep it; `url` is its page. */
export type BotVideo = WebVideoItem & { url?: string };

interface Contents {
  drill: IDrill;
  sessionPlan: PlanSummary;
  sketch: CustomPracticeBean;
  answer: SearchResultItem<AnswerThread>;
  youtube: BotVideo;
}

export type AttachmentKind = keyof Contents;

/** A link of a reply, or something that a search of the assistant found. */
export type BotAttachment<Kind extends AttachmentKind = AttachmentKind> = {
  [K in Kind]: {
    /** As it stands in the text. */
    url: string;
    type: K;
    /** Absent until the link was checked. */
    valid?: boolean;
    sportCodeId?: number;
    uuid: string;
    data: {
      /** Names a plan or a drawing; all others go by a text. */
      id?: number;
      stringId?: string;
      /** What the link leads to. */
      content?: Contents[K];
    };
  };
}[Kind];

export type AttachmentStatus = 'valid' | 'pending' | 'invalid';

/** The one rule by which everybody tells good links from bad ones. */
export function attachmentStatus({ data, type, url, valid }: BotAttachment): AttachmentStatus {
  if (valid === undefined) return 'pending';
  if (!valid || !data.content) return 'invalid';
  if (type !== 'sessionPlan') return 'valid';
  const page = data.content.publishedSessionUrl;
  return page !== undefined && url.includes(page) ? 'valid' : 'invalid';
}
