/*
 * Prepares a row for storage by building a reduced copy. Fields are dropped at the top level and
 * inside event users, their contacts and messages, and attachments shrink to their local ids.
 * Changed nested parts are rebuilt and not edited, so the given row stays as it was.
 */
import type { Row } from './collection';

/** Temporary fields, which are not stored. */
const TEMPORARY_FIELDS = ['silent', 'changeDirty', 'statusJSON', 'info', 'fetchingMissing'];
const FAMILY_FIELDS = ['dependantsList', 'guardiansList', 'asGuardian'];

const without = (record: Row, fields: string[]): Row =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !fields.includes(name)));

/** Returns a copy of a row without the fields that are not stored. */
export function storable(row: Row): Row {
  const copy = without(row, [...TEMPORARY_FIELDS, ...FAMILY_FIELDS]);
  if (row['eventUsersData']) {
    const users = without(row['eventUsersData'], ['paymentData']);
    if (Array.isArray(users['data'])) users['data'] = users['data'].map(storableEventUser);
    copy['eventUsersData'] = users;
  }
  if (Array.isArray(row['pendingAttachments'])) {
    // An attachment without a local id is kept whole: [{ attachmentLocalId: 7 }, 'a'] becomes [7,
    // 'a'].
    copy['pendingAttachments'] = row['pendingAttachments'].map(
      (one) => one?.attachmentLocalId ?? one,
    );
  }
  if (Array.isArray(row['messages'])) {
    copy['messages'] = row['messages'].map((message) => without(message, ['gettingMissing']));
  }
  return copy;
}

function storableEventUser(user: Row): Row {
  const copy = without(user, ['paidInvoice', 'invoice', 'invoiceEvent']);
  if (user['contact']) {
    copy['contact'] = without(user['contact'], ['dependantsList', 'guardiansList']);
  }
  return copy;
}
