import { promisifyRequest } from 'idb-keyval';
import { endWithPage } from './page-load';
import { safeLocalStorage } from './safe-local-storage';

/** Opens a database that has one object store; creates it if it is missing. */
export function openDatabase(name: string, objectStore: string): Promise<IDBDatabase> {
  return promisifyRequest(askFor(indexedDB, name, objectStore));
}

function askFor(databases: IDBFactory, name: string, objectStore: string): IDBOpenDBRequest {
  const opening = databases.open(name);
  opening.onupgradeneeded = () => opening.result.createObjectStore(objectStore);
  return opening;
}

/**
 * Creates a database if this browser has not done so yet. In Safari, a page that the user leaves
 * meanwhile would block the database for all others, and its request can't be taken back. Removing
 * the frame that has sent it helps.
 */
export async function createDatabase(name: string, objectStore: string): Promise<void> {
  const known = `has ${name}`;
  if (safeLocalStorage.read(known)) return;
  const frame = document.createElement('iframe');
  frame.hidden = true;
  document.body.append(frame);
  const done = endWithPage(frame);
  const databases = frame.contentWindow?.indexedDB ?? indexedDB;
  try {
    (await promisifyRequest(askFor(databases, name, objectStore))).close();
    safeLocalStorage.write(known, 'yes');
  } finally {
    done();
    frame.remove();
  }
}
