/** A drill, a user-made item or a plan, told apart by the id it carries. */
export interface Attachment {
  practiceVariantId?: number;
  customPracticeId?: number;
  sessionEntityId?: number;
}

export interface QuestionDraft {
  title?: string;
  question?: string;
  /** Whether the draft is open: other screens then offer to add what they show. */
  draft?: boolean;
  hasAttachment?: boolean;
  attachment?: Attachment | '' | null;
  /** The picked file that is still on its way to this question. */
  uploading?: string;
}

export interface AnswerDraft {
  answer?: string;
  hasAttachment?: boolean;
  attachment?: Attachment | null;
  /** The thread's address below "/app". */
  url?: string;
  draft?: boolean;
  /** The picked file that is still on its way to this answer. */
  uploading?: string;
}

/** How an attachment is told to the server: by whatever ids it has. */
export function attachedIds(attachment: Attachment | '' | null | undefined) {
  const { customPracticeId, practiceVariantId, sessionEntityId } = attachment || {};
  return {
    customPracticeId: customPracticeId || undefined,
    practiceVariantId: practiceVariantId || undefined,
    sessionEntityId: sessionEntityId || undefined,
  };
}
