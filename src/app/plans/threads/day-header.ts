import type { SharedItemComment } from '../shared-comments.service';

const dayOf = (date: Date): string => date.toDateString();

/** The day over a comment as people say it; an earlier one by the server's date. */
export function dayHeader(ms: number, date: string, now: Date): string {
  const day = dayOf(new Date(ms));
  if (day === dayOf(now)) return 'Today';
  const before = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  return day === dayOf(before) ? 'Yesterday' : date;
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
  now: Date,
  readDate: (date: string) => number,
): ChatRow[] {
  let before: string | undefined;
  return comments.map((comment) => {
    const { commentDate, commentDateShort: short } = comment;
    const header = dayHeader(readDate(commentDate), short.slice(0, 10), now);
    const isNew = header !== before;
    before = header;
    return { comment, header: isNew ? header : undefined, shortTime: short.slice(-5) };
  });
}
