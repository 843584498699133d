import { type FolderFilter, isHidden } from '../folder-filter';
import { cmpStringsWithNumbers } from '../natural-order';
import type { FolderContents, FolderItem, SessionFolder } from '../session-folder';

/** An item of a list, with its date in epoch ms; none for what was never dated. */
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

/** The chat product keeps its files here; they are of no use in this list. */
const HIDDEN_FOLDER = 'Corvane Attachments';

/**
 * The contents as the page works with them: lists of its own, so that ordering and hiding never reach
 * what the store shares with other screens.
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
      // The build translates spread syntax into something slow for a thousand items.
      return Object.assign({}, item, known);
    }),
  };
}

/** Whether people see the folder: what lies in a hidden one is lost to them. */
export const isListed = ({ folderName }: SessionFolder): boolean => folderName !== HIDDEN_FOLDER;

/** By name, as people count; those of the same name by the digits of their ids. */
export function sortFolders<T extends SessionFolder>(folders: readonly T[]): T[] {
  return [...folders].sort(
    (a, b) =>
      order.compare(a.folderName ?? '', b.folderName ?? '') ||
      (`${a.sessionFolderId}` < `${b.sessionFolderId}` ? -1 : 1),
  );
}

const order = new Intl.Collator(undefined, { numeric: true, sensitivity: 'accent' });

/** Newest first, or by titles as people count; what has no date comes last. */
export function orderItems(items: readonly DatedItem[], by: ItemOrder): DatedItem[] {
  if (by === 'title') {
    return [...items].sort((a, b) => Number(cmpStringsWithNumbers(a.title ?? '', b.title ?? '')));
  }
  const millis = ({ modifiedTimeMillis }: DatedItem) => modifiedTimeMillis || -1;
  return [...items].sort((a, b) => millis(b) - millis(a));
}

const holds = (text: string | undefined, term: string) =>
  !term || !!text?.toLowerCase().includes(term.toLowerCase());

export function filterSessionAndDrillArray<T extends FolderItem>(list: T[], term: string): T[] {
  return list.filter(({ title }) => holds(title, term));
}

export function filterFolderArray(list: SessionFolder[], term: string): SessionFolder[] {
  return list.filter(({ folderName }) => holds(folderName, term));
}

/** Folders first, then the items that no filter hides, in rows; nothing at all is one empty row. */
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

/** The columns of a page of that width, and the px below which it has them. */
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
