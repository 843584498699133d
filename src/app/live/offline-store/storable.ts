import type { Row } from './collection';

/** Temporary fields, which are not stored. */
const CLEARED = ['silent', 'changeDirty', 'statusJSON', 'info', 'fetchingMissing'];
const DELETED = ['dependantsList', 'guardiansList', 'asGuardian'];

const without = (record: Row, fields: string[]): Row =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !fields.includes(name)));

/** Returns a copy of a row without the fields that are not stored. */
export function storable(row: Row): Row {
  const kept = without(row, [...CLEARED, ...DELETED]);
  if (row['eventUsersData']) {
    const users = without(row['eventUsersData'], ['paymentData']);
    if (Array.isArray(users['data'])) users['data'] = users['data'].map(storableEventUser);
    kept['eventUsersData'] = users;
  }
  if (Array.isArray(row['pendingAttachments'])) {
    kept['pendingAttachments'] = row['pendingAttachments'].map(
      (one) => one?.attachmentLocalId ?? one,
    );
  }
  if (Array.isArray(row['messages'])) {
    kept['messages'] = row['messages'].map((message) => without(message, ['gettingMissing']));
  }
  return kept;
}

function storableEventUser(user: Row): Row {
  const kept = without(user, ['paidInvoice', 'invoice', 'invoiceEvent']);
  if (user['contact']) {
    kept['contact'] = without(user['contact'], ['dependantsList', 'guardiansList']);
  }
  return kept;
}
