import type { Sport } from '../core/sports/sport-definition';

/** A drill, a user-made item or a plan, depending on which id is set. */
export interface Attachment {
  practiceVariantId?: number;
  customPracticeId?: number;
  sessionEntityId?: number;
}

export interface QuestionDraft {
  /** Key under which the device stores it. */
  draftKey?: string;
  /** The item or the forum on whose page it was begun. */
  origin?: string;
  title?: string;
  question?: string;
  /** Whether the draft is open. Then other pages offer to attach the item they show. */
  draft?: boolean;
  /** Where an open draft will be posted: a sport's forum or the help centre. */
  sport?: Sport;
  hasAttachment?: boolean;
  attachment?: Attachment | '' | null;
  /** Id of the picked file while it is being uploaded. */
  uploading?: string;
}

export interface AnswerDraft {
  answer?: string;
  hasAttachment?: boolean;
  attachment?: Attachment | null;
  /** The thread's address below "/app". */
  url?: string;
  draft?: boolean;
  /** Id of the picked file while it is being uploaded. */
  uploading?: string;
}

/** Returns the parameters that name an attachment to the server. */
export function attachedIds(attachment: Attachment | '' | null | undefined) {
  const { customPracticeId, practiceVariantId, sessionEntityId } = attachment || {};
  return {
    customPracticeId: customPracticeId || undefined,
    practiceVariantId: practiceVariantId || undefined,
    sessionEntityId: sessionEntityId || undefined,
  };
}
