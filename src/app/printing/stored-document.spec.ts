/*
 * Checks `storedDocument` against a table of partial plans, one row per way of finding the file,
 * comparing kind and address together.
 */
import { expect, it } from 'vitest';
import { SessionEntityBean } from '../plan/session-plan';
import { storedDocument } from './stored-document';

const hosts = {
  mainServer: 'https://main.example',
  cloudStorage: 'https://store.example',
  uploadBucket: 'sessions',
  conversationUploads: 'https://talks.example',
};
const bucket = 'https://store.example/sessions';

// In the row with `/plan.jsp`, the name is cut from `/drills/hockey/press-7.jsp` between its last
// slash and last hyphen, giving `/press`; the directory goes before it and `.pdf` after it.
it.each([
  [{ resourceLocation: '/upload/a.pdf' }, 'upload', `${bucket}/standard/upload/a.pdf`],
  [{ resourceLocation: 'standard/a.pdf' }, 'upload', `${bucket}/standard/a.pdf`],
  [
    { pdfUrl: 'sessionUploads/conversation/a b.pdf' },
    'conversation',
    'https://talks.example/sessionUploads/conversation/a b.pdf',
  ],
  [
    { pdfUrl: 'docs/a.pdf', fileType: 'application/pdf' },
    'site',
    'https://main.example/docs/a.pdf',
  ],
  [
    {
      pdfUrl: '/plan.jsp',
      directory: '/files/7',
      publishedSessionUrl: '/drills/hockey/press-7.jsp',
    },
    'site',
    'https://main.example/files/7/press.pdf',
  ],
  [{ pdfUrl: '/plan.jsp' }, 'site', ''],
  [{}, 'site', ''],
])('returns the kind and address of the document of %j', (plan, kind, address) => {
  // The fields are laid over a real bean, so those that a row leaves out keep the defaults of that
  // class.
  expect(storedDocument(Object.assign(new SessionEntityBean(), plan), hosts)).toEqual({
    kind,
    address,
  });
});
