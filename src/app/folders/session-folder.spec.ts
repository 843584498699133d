/*
 * Checks the label that kindOf gives to folders, plans, documents and each sort of media.
 */
import { expect, it } from 'vitest';
import { kindOf } from './session-folder';

// The empty strings matter: a folder is recognised by having the field at all, a document only by
// a file type that isn't empty.
it.each([
  ['Folder', { sessionFolderId: 9, folderName: '' }],
  ['Plan', { sessionEntityId: 1, title: 'Week 2', fileType: '' }],
  ['Document', { sessionEntityId: 1, fileType: 'aws-application/pdf' }],
  ['Drawing', { customPracticeId: 1, customType: 'CHLK' }],
  ['Animation', { customPracticeId: 1, customType: 'ANIM' }],
  ['Video', { customPracticeId: 1, customType: 'AWSU', mimeType: 'video/mp4' }],
  ['Video', { customPracticeId: 1, customType: 'CUST', externalId: '{"youtube":"x"}' }],
  ['Picture', { customPracticeId: 1, customType: 'AWSU', mimeType: 'image/png' }],
] as const)('screen readers hear "%s" for %o', (kind, item) => {
  expect(kindOf(item)).toBe(kind);
});
