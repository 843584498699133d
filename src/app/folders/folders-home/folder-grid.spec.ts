/*
 * Checks how a folder's contents become the rows of its grid: listing and sorting, searching,
 * filtering and splitting into columns. One set of sample contents feeds most tests, and its
 * entries are chosen so that each sorting or filter rule changes the expected result. The last
 * test covers the counting of active filters.
 */
import { describe, expect, it } from 'vitest';
import { filterCount, type FolderFilter, hidesKinds, NO_FILTER } from '../folder-filter';
import type { FolderContents, FolderItem, SessionFolder } from '../session-folder';
import {
  columnsFor,
  filterFolderArray,
  filterSessionAndDrillArray,
  type GridCell,
  gridRows,
  listContents,
  orderItems,
} from './folder-grid';

const folder = (folderName: string, sessionFolderId: number): SessionFolder => ({
  folderName,
  sessionFolderId,
});
/**
 * Numbers pass unchanged and other values are parsed as date strings, so the sample dates are
 * small millisecond counts that are easy to compare.
 */
const toMillis = (date: unknown) => (typeof date === 'number' ? date : Date.parse(`${date}`));
/**
 * An item without a title becomes an empty string, which explains the commas at the start or end
 * of some expected lists.
 */
const titles = (items: { title?: string }[]) => items.map(({ title }) => title).join();

/**
 * Each date tests a fallback: "Week 10" counts as 30, because `modifiedTime` wins over `modified`;
 * "Week 2" counts as 20, because `modified` is false and `created` is used; the untitled plan has
 * no date. One sport code is a string, which listing must turn into a number before the filter can
 * match it.
 */
const contents: FolderContents = {
  folders: [
    folder('drills', 9),
    folder('Warm-ups', 3),
    folder('Drills', 12),
    folder('Corvane Attachments', 4),
    folder('corvane attachments', 5),
  ],
  sessions: [
    { sessionEntityId: 1, title: 'Week 10', modifiedTime: 30, modified: 99 },
    { sessionEntityId: 2, title: 'Week 2', modified: false, created: '1970-01-01T00:00:00.020Z' },
    { sessionEntityId: 3, receivedFrom: true, sportCodeId: 1001 },
  ],
  media: [
    { customPracticeId: 1, title: 'Board', modifiedTime: 40, privateContent: true },
    { customPracticeId: 2, title: 'Open board', modifiedTime: 10, sportCodeId: '1011' as never },
  ],
};

it('sorts folders by name, and items by date or title with undated ones last', () => {
  const before = structuredClone(contents);
  const { folders, items } = listContents(contents, toMillis);
  // Folder 4 is hidden by its exact name, while the lower-case folder 5 stays. "drills" and
  // "Drills" count as equal, so their ids decide, compared as text: "12" comes before "9".
  expect(folders.map(({ sessionFolderId }) => sessionFolderId)).toEqual([5, 12, 9, 3]);
  expect(titles(orderItems(items, 'date'))).toBe('Board,Week 10,Week 2,Open board,');
  expect(titles(orderItems(items, 'title'))).toBe(',Board,Open board,Week 2,Week 10');
  // Other pages share these lists, so sorting must leave them as they were.
  expect(contents).toEqual(before);
  expect(listContents({}, toMillis)).toEqual({ folders: [], items: [] });
  // Ü must sort beside U and İ beside I; by character code both would come after Z.
  const accented = ['Zirkel', 'İstanbul', 'Uhr', 'Übung', 'Jagd'].map((title) => ({ title }));
  expect(titles(orderItems(accented as FolderItem[], 'title'))).toBe(
    'İstanbul,Jagd,Übung,Uhr,Zirkel',
  );
});

it('sorts numbered folders by number, and equal numbers as they are written', () => {
  // "7" gets id 1 and "007" id 5, so the ids alone would put "7" first. The expected order shows
  // that the spelling decides before the id does.
  const numbered = ['7', '15', '1', '16', '007'].map((name, id) => folder(name, id + 1));
  expect(
    listContents({ folders: numbered }, toMillis).folders.map((one) => one.folderName),
  ).toEqual(['1', '007', '7', '15', '16']);
});

it('finds titles that contain the typed letters or words, and all titles without a term', () => {
  const { folders, items } = listContents(contents, toMillis);
  expect(titles(filterSessionAndDrillArray(items, 'BOARD'))).toBe('Board,Open board');
  expect(titles(filterSessionAndDrillArray(items, 'oard'))).toBe('Board,Open board');
  expect(titles(filterSessionAndDrillArray(items, 'board open'))).toBe('Open board');
  expect(filterSessionAndDrillArray(items, '')).toHaveLength(5);
  expect(filterFolderArray(folders, 'dril')).toHaveLength(2);
  // Pairs a title with a term that differs in how accents are encoded, in Turkish dotted and
  // dotless i, or in a missing accent.
  for (const [title, term] of [
    ['U\u0308bung', 'übung'],
    ['İstanbul', 'istanbul'],
    ['ISINMA', 'ısınma'],
    ['Échauffement', 'echauf'],
  ]) {
    expect(filterSessionAndDrillArray([{ title } as FolderItem], term), title).toHaveLength(1);
  }
  // The vowel signs of this Hindi word are combining marks. Removing them like accents would leave
  // exactly the typed letters and give a false match.
  expect(filterSessionAndDrillArray([{ title: 'हिंदी' } as FolderItem], 'हद')).toEqual([]);
});

describe('the grid of a folder', () => {
  const listed = listContents(contents, toMillis);
  const name = ({ item }: GridCell) => ('folderName' in item ? item.folderName : item.title);

  // The count includes the four visible folders: with no filter, 4 folders and 5 items make 9
  // cells. The last column names the items alone.
  it.each<[string, Partial<FolderFilter>, number, string]>([
    ['all', {}, 9, 'Week 10,Week 2,,Board,Open board'],
    ['no media', { showMedia: false }, 7, 'Week 10,Week 2,'],
    ['no public media', { showPublic: false }, 8, 'Week 10,Week 2,,Board'],
    ['no private media', { showPrivate: false }, 8, 'Week 10,Week 2,,Open board'],
    ['no own plans', { showFiles: false }, 7, ',Board,Open board'],
    ['no received plans', { showReceived: false }, 8, 'Week 10,Week 2,Board,Open board'],
    ['no folders', { showFolders: false }, 5, 'Week 10,Week 2,,Board,Open board'],
    ['no football', { excludeArray: [1011] }, 8, 'Week 10,Week 2,,Board'],
  ])('shows %s', (_name, change, count, items) => {
    const rows = gridRows(listed, { ...NO_FILTER, ...change }, 4);
    const cells = rows.flatMap((row) => row.cells);
    expect(cells).toHaveLength(count);
    const shown = cells.filter(({ type }) => type === 'session');
    expect(shown.map(name).join()).toBe(items);
    // Positions must run 0, 1, 2 over the shown items, without gaps for folders or filtered items.
    expect(shown.map((cell) => 'loopIndex' in cell && cell.loopIndex)).toEqual([...shown.keys()]);
  });

  it('fills all rows but the last, and has one empty row in an empty folder', () => {
    const lengths = (folders: number, items: number, columns: number) =>
      gridRows(
        {
          folders: Array.from({ length: folders }, (_, id) => folder('f', id)),
          items: Array.from({ length: items }, (): FolderItem => ({ customPracticeId: 1 })),
        },
        NO_FILTER,
        columns,
      ).map(({ cells, rowIndex }) => [rowIndex, cells.length]);
    // Eight cells fill two rows of four exactly, and no empty third row may follow.
    expect(lengths(3, 5, 4)).toEqual([
      [0, 4],
      [1, 4],
    ]);
    expect(lengths(0, 5, 4)).toEqual([
      [0, 4],
      [1, 1],
    ]);
    expect(lengths(0, 0, 4)).toEqual([[0, 0]]);
  });

  it('has more columns on wider pages', () => {
    // Tests both sides of each limit: 349 px still has one column, but 350 px has two.
    const widths = [349, 350, 499, 500, 767, 768, 1023, 1024, 1223, 1224, 1499, 1500];
    expect(widths.map(columnsFor)).toEqual([1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 8]);
  });
});

it('counts hidden kinds and sports, but only hidden kinds mark the filter as active', () => {
  // Two hidden kinds and one excluded sport make a count of 3.
  const three = { ...NO_FILTER, showFiles: false, showReceived: false, excludeArray: [1001] };
  expect([filterCount(NO_FILTER), filterCount(three)]).toEqual([0, 3]);
  expect([hidesKinds({ ...NO_FILTER, excludeArray: [1] }), hidesKinds(three)]).toEqual([
    false,
    true,
  ]);
});
