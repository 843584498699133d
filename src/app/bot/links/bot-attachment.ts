import type { AnswerThread } from '../../answers/answer-thread';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import type { PlanSummary } from '../../plans/published-plan';
import type { SearchResultItem, WebVideoItem } from '../../search/search-results';

/** A video as the assistant's searches store it; `url` is its page. */
export type BotVideo = WebVideoItem & { url?: string };

interface Contents {
  drill: IDrill;
  sessionPlan: PlanSummary;
  sketch: CustomPracticeBean;
  answer: SearchResultItem<AnswerThread>;
  youtube: BotVideo;
}

export type AttachmentKind = keyof Contents;

/** A link in a reply, or a result of the assistant's search. */
export type BotAttachment<Kind extends AttachmentKind = AttachmentKind> = {
  [K in Kind]: {
    /** The address as written in the text. */
    url: string;
    type: K;
    /** Absent until the link was checked. */
    valid?: boolean;
    sportCodeId?: number;
    uuid: string;
    data: {
      /** Id of a plan or a drawing. All other kinds have a `stringId`. */
      id?: number;
      stringId?: string;
      /** The linked item. */
      content?: Contents[K];
    };
  };
}[Kind];

export type AttachmentStatus = 'valid' | 'pending' | 'invalid';

/** Returns whether a link is good. Use only this rule, so that links and cards agree. */
export function attachmentStatus({ data, type, url, valid }: BotAttachment): AttachmentStatus {
  if (valid === undefined) return 'pending';
  if (!valid || !data.content) return 'invalid';
  if (type !== 'sessionPlan') return 'valid';
  const page = data.content.publishedSessionUrl;
  return page !== undefined && url.includes(page) ? 'valid' : 'invalid';
}
