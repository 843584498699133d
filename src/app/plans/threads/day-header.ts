import { daysBetween, startOfDay, writtenDate } from '../../core/written-dates';
import type { SharedItemComment } from '../shared-comments.service';

/**
 * Returns "Today", "Yesterday" or `date`, the date of the comment. `today` is the start of the day
 * in epoch ms.
 */
export function dayHeader(ms: number, date: string, today: number): string {
  // Where summer time begins at midnight, that day starts an hour late.
  const days = Math.round(daysBetween(startOfDay(ms), today));
  if (days < 1) return 'Today';
  return days === 1 ? 'Yesterday' : date;
}

export interface ChatRow {
  comment: SharedItemComment;
  /** Set on the first comment of each day. */
  header?: string;
  shortTime: string;
}

/** Returns the comments with their times and day headers. `readDate` parses the server's dates. */
export function chatRows(
  comments: readonly SharedItemComment[],
  today: number,
  readDate: (date: string) => number,
): ChatRow[] {
  let before: string | undefined;
  return comments.map((comment) => {
    const ms = readDate(comment.commentDate);
    // The server's short date is in its own time zone.
    const short = ms > 0 ? writtenDate(ms, 'dd/MM/yyyy HH:mm') : comment.commentDateShort;
    const header = dayHeader(ms, short.slice(0, 10), today);
    const isNew = header !== before;
    before = header;
    return { comment, header: isNew ? header : undefined, shortTime: short.slice(-5) };
  });
}
