import { fitsTyping } from '../../core/search-words';
import { type FolderFilter, isHidden } from '../folder-filter';
import type { FolderContents, FolderItem, SessionFolder } from '../session-folder';

/** An item with its date in epoch ms; undefined if it has none. */
export type DatedItem = FolderItem & { modifiedTimeMillis?: number };

export interface ListedContents {
  folders: SessionFolder[];
  items: DatedItem[];
}

export type ItemOrder = 'date' | 'title';

export type GridCell =
  { type: 'folder'; item: SessionFolder } | { type: 'session'; item: DatedItem; loopIndex: number };

export interface GridRow {
  rowIndex: number;
  cells: GridCell[];
}

/** The chat product stores its files in this folder, so it is hidden here. */
const HIDDEN_FOLDER = 'Corvane Attachments';

/**
 * Returns copies of the lists, sorted and with dates. The originals are shared with other pages and
 * must not change.
 */
export function listContents(
  { folders = [], media = [], sessions = [] }: FolderContents,
  toMillis: (date: unknown) => number,
): ListedContents {
  return {
    folders: sortFolders(folders.filter(isListed)),
    items: [...sessions, ...media].map((item) => {
      const date = item.modifiedTime ?? (item.modified || item.created);
      const modifiedTimeMillis = date ? toMillis(date) : undefined;
      const known = { sportCodeId: Number(item.sportCodeId) || 0, modifiedTimeMillis };
      // `Object.assign`, because the build's translation of spread syntax is slow for a thousand
      // items.
      return Object.assign({}, item, known);
    }),
  };
}

/** Returns whether the folder is visible. Items moved into a hidden one could not be found again. */
export const isListed = ({ folderName }: SessionFolder): boolean => folderName !== HIDDEN_FOLDER;

/** Sorts folders by name, with numbers in numerical order; folders of the same name by id. */
export function sortFolders<T extends SessionFolder>(folders: readonly T[]): T[] {
  return [...folders].sort(
    (a, b) =>
      byTitle(a.folderName, b.folderName) ||
      (`${a.sessionFolderId}` < `${b.sessionFolderId}` ? -1 : 1),
  );
}

/** Sorts accented letters beside the plain ones. */
const order = new Intl.Collator(undefined, { numeric: true, sensitivity: 'accent' });
const letters = new Intl.Collator(undefined, { sensitivity: 'accent' });

/** Equal numbers are sorted as they are written: "007" comes before "7". */
const byTitle = (a?: string | null, b?: string | null): number =>
  order.compare(a ?? '', b ?? '') || letters.compare(a ?? '', b ?? '');

/** Sorts items by date, newest first and undated last, or by title. */
export function orderItems(items: readonly DatedItem[], by: ItemOrder): DatedItem[] {
  if (by === 'title') {
    return [...items].sort((a, b) => byTitle(a.title, b.title));
  }
  const millis = ({ modifiedTimeMillis }: DatedItem) => modifiedTimeMillis || -1;
  return [...items].sort((a, b) => millis(b) - millis(a));
}

export function filterSessionAndDrillArray<T extends FolderItem>(list: T[], term: string): T[] {
  return list.filter(({ title }) => fitsTyping(title, term));
}

export function filterFolderArray(list: SessionFolder[], term: string): SessionFolder[] {
  return list.filter(({ folderName }) => fitsTyping(folderName, term));
}

/**
 * Arranges folders, then all items that are not filtered out, in rows. An empty folder has one
 * empty row.
 */
export function gridRows(
  { folders, items }: ListedContents,
  filter: FolderFilter,
  columns: number,
): GridRow[] {
  const cells: GridCell[] = filter.showFolders
    ? folders.map((item) => ({ type: 'folder', item }))
    : [];
  let loopIndex = 0;
  for (const item of items) {
    if (!isHidden(item, filter)) cells.push({ type: 'session', item, loopIndex: loopIndex++ });
  }
  const rows: GridRow[] = [{ rowIndex: 0, cells: cells.slice(0, columns) }];
  for (let next = columns; next < cells.length; next += columns) {
    rows.push({ rowIndex: rows.length, cells: cells.slice(next, next + columns) });
  }
  return rows;
}

/** Number of columns for pages narrower than `below` px. */
const COLUMNS: [below: number, columns: number][] = [
  [350, 1],
  [500, 2],
  [768, 3],
  [1024, 4],
  [1224, 5],
  [1500, 6],
  [Infinity, 8],
];

export function columnsFor(width: number): number {
  return COLUMNS.find(([below]) => width < below)?.[1] ?? 8;
}
