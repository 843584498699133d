/*
 * Lets people report messages and comments, and lets staff clear reports and empty comments. Each
 * handler finds its target by an id in the request, changes the found object in place and answers
 * with a short text. An id that finds nothing gives 'error', to staff and others alike.
 */
import { type Actions, numberField, type SignedInRequest, text } from '../action.ts';
import { findComment } from '../drills/ratings.ts';
import { isStaff } from '../person.ts';
import { reasonsOf } from '../viewer/viewer-actions.ts';
import { messageById, threadComment } from './answers.ts';
import type { Reports } from './samples/thread.ts';

const REFUSED = 'error';
export const NOT_STAFF = 'Admin access is required';

function report(request: SignedInRequest, reported: Reports | undefined): string {
  if (!reported) return REFUSED;
  // The reason completes the field name: 'Duplicate' sets flaggedDuplicate. Flags from earlier
  // reports stay set.
  for (const reason of reasonsOf(request)) reported[`flagged${reason}`] = true;
  return 'success';
}

/** Comments on drills, drawings and answers never share an id, so the id is enough to find one. */
const commentIn = (request: SignedInRequest) => {
  const id = numberField(request, 'commentId');
  return findComment(request.store, id) ?? threadComment(request.store, id);
};

const messageIn = (request: SignedInRequest) =>
  messageById(request.store, numberField(request, 'messageId'))?.message;

export const moderationActions: Actions = {
  'drills/ReportMessage.do': text((request) => report(request, messageIn(request))),
  'drills/ReportComment.do': text((request) => report(request, commentIn(request))),
  'drills/ClearReportFlags.do': text((request) => {
    // The comment wins if the request names both a comment and a message.
    const reported = commentIn(request) ?? messageIn(request);
    if (!reported || !isStaff(request.person)) return REFUSED;
    reported.flaggedAdvertisement = false;
    reported.flaggedInappropriate = false;
    reported.flaggedDuplicate = false;
    return 'success';
  }),
  'drills/DeleteComment.do': text((request) => {
    const unwanted = commentIn(request);
    if (!unwanted) return REFUSED;
    // The field authorId marks a comment of a thread. It decides the refusal text and how the
    // deletion is recorded.
    const isOfThread = 'authorId' in unwanted;
    if (!isStaff(request.person)) return isOfThread ? NOT_STAFF : REFUSED;
    // The entry itself stays, without its text.
    unwanted.comment = '';
    if (isOfThread) unwanted.deleted = Date.now();
    else unwanted.deletorDate = new Date().toLocaleDateString('en-GB');
    return 'success';
  }),
};
