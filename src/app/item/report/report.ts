import type { Values } from '../../core/http/query';

export type ReportedType = 'Sketch' | 'Comment' | 'Question' | 'Answer';

/** The reported record's id and flags. For a question, the record is its whole thread. */
export interface ReportedRecord {
  customPracticeId?: number;
  commentId?: number;
  forumMessageId?: number;
  question?: { forumMessageId?: number };
  inappropriateFlagTimestamp?: number;
  duplicateFlagTimestamp?: number;
  advertisementFlagTimestamp?: number;
}

export interface ReportReasons {
  inappropriate: boolean;
  duplicate: boolean;
  advertisement: boolean;
}

/** Returns path and query of the request. `page` is the address at which the user reports. */
export function reportRequest(
  type: ReportedType,
  data: ReportedRecord,
  reasons: ReportReasons,
  page: string,
): [path: string, query: Values] {
  const [path, id] =
    type === 'Sketch'
      ? ['/drills/Sketches/Report.do', { customPracticeId: data.customPracticeId }]
      : type === 'Comment'
        ? ['/drills/ReportComment.do', { commentId: data.commentId }]
        : [
            '/drills/ReportMessage.do',
            { messageId: (type === 'Question' ? data.question : data)?.forumMessageId },
          ];
  const { inappropriate, duplicate, advertisement } = reasons;
  return [
    path,
    {
      ...id,
      inappropriateFlag: inappropriate,
      duplicateFlag: duplicate,
      advertisementFlag: advertisement,
      page,
    },
  ];
}
