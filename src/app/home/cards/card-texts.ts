import { keepLoneSigns, shownText } from '../../ui/texts';
import type { FeedDrill, FeedQuestion } from '../feed-item';

const SWIMMING = 1003;
/** File types of still pictures. */
const STILL = new Set(['9', '10', '11', 'CHLK']);
/** Swimming keeps its lessons beside its films. */
const SWIMMING_LESSON = /^(?:endurance|tip|stroke|end)/;

/** Whether a drill plays, by its file. */
export function isDrillVideo({ fileType, fileName, sportCodeId }: FeedDrill): boolean {
  if (STILL.has(fileType ?? '')) return false;
  return sportCodeId !== SWIMMING || !SWIMMING_LESSON.test(fileName ?? '');
}

/** Markup as one line of text: a space for each tag and each white sign. */
export function plainLine(markup: string | undefined): string {
  return shownText(withoutTags(markup));
}

function withoutTags(markup: string | undefined): string {
  return keepLoneSigns(markup ?? '')
    .replace(/<[^>]*>/g, ' ')
    .replace(/&nbsp;|\s/g, ' ');
}

const INVITATION = 'This question has no answer yet. Can you help the coaching community?';

/** The answer that a question's card shows; older answers hold percent escapes. */
export function answerText({ answer }: FeedQuestion): string {
  return answer ? plainLine(unescaped(withoutTags(answer.message))) : INVITATION;
}

function unescaped(text: string): string {
  return text
    .replace(/%u([\da-f]{4})/gi, (_, code) => String.fromCharCode(parseInt(code, 16)))
    .replace(/(?:%[\da-f]{2})+/gi, (escapes) => {
      try {
        return decodeURIComponent(escapes);
      } catch {
        return escapes;
      }
    });
}
