import { daysBetween, startOfDay, writtenDate } from '../../core/written-dates';
import type { SharedItemComment } from '../shared-comments.service';

/** The day over a comment as people say it, an earlier one by its `date`; `today` began at midnight. */
export function dayHeader(ms: number, date: string, today: number): string {
  const days = daysBetween(startOfDay(ms), today);
  if (days < 1) return 'Today';
  return days === 1 ? 'Yesterday' : date;
}

export interface ChatRow {
  comment: SharedItemComment;
  /** Stands over the first comment of a day. */
  header?: string;
  shortTime: string;
}

/** The comments with their days and times; `readDate` knows the server's dates. */
export function chatRows(
  comments: readonly SharedItemComment[],
  today: number,
  readDate: (date: string) => number,
): ChatRow[] {
  let before: string | undefined;
  return comments.map((comment) => {
    const ms = readDate(comment.commentDate);
    // The server's own short date is that of its zone.
    const short = ms > 0 ? writtenDate(ms, 'dd/MM/yyyy HH:mm') : comment.commentDateShort;
    const header = dayHeader(ms, short.slice(0, 10), today);
    const isNew = header !== before;
    before = header;
    return { comment, header: isNew ? header : undefined, shortTime: short.slice(-5) };
  });
}
