import { stripTags } from '../../core/general-utils.service';
import { htmlToText } from '../../ui/texts';
import type { FeedDrill, FeedQuestion } from '../feed-item';

const SWIMMING = 1003;
/** File types of still pictures. */
const STILL = new Set(['9', '10', '11', 'CHLK']);
/** File names of swimming lessons, which are no videos. */
const SWIMMING_LESSON = /^(?:endurance|tip|stroke|end)/;

/** Returns whether a drill is a video. */
export function isDrillVideo({ fileType, fileName, sportCodeId }: FeedDrill): boolean {
  if (STILL.has(fileType ?? '')) return false;
  return sportCodeId !== SWIMMING || !SWIMMING_LESSON.test(fileName ?? '');
}

/** Returns HTML as one line of text. */
export function plainLine(markup: string | undefined): string {
  return htmlToText(stripTags(markup ?? ''));
}

const UNANSWERED = 'This question has no answer yet.';

/**
 * Returns the answer for a question's card, or invites users who `canAnswer` to give one. Older
 * answers have percent escapes.
 */
export function answerText({ answer }: FeedQuestion, canAnswer = true): string {
  if (answer) return plainLine(unescaped(stripTags(answer.message ?? '')));
  return canAnswer ? `${UNANSWERED} Can you help the coaching community?` : UNANSWERED;
}

function unescaped(text: string): string {
  return text
    .replace(/%u([\da-f]{4})/gi, (_, code) => String.fromCharCode(parseInt(code, 16)))
    .replace(/(?:%[\da-f]{2})+/gi, (escapes) => {
      try {
        return decodeURIComponent(escapes);
      } catch {
        // In the oldest answers, each escape is a letter, and has capitals: "%E9" is "é". Small
        // letters show that somebody typed a percent sign, as in "100%effort".
        return escapes.replace(/%([\dA-F]{2})/g, (_, code) =>
          String.fromCharCode(parseInt(code, 16)),
        );
      }
    });
}
