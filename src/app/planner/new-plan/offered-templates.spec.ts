/*
 * Checks which templates offeredTemplates keeps for a hockey coach, and in which order.
 */
import { expect, it } from 'vitest';
import { type OfferedTemplate, offeredTemplates } from './offered-templates';

const template = (title: string, sport = '', templateFile = title): OfferedTemplate => ({
  title,
  image: title,
  templateFile,
  orientation: 'Portrait',
  sport,
});

const listed = [
  template('G1'),
  template('S1', 'Hockey'),
  template('G2'),
  template('Other', 'Rugby'),
  template('S2', 'Hockey'),
  template('Old', 'Hockey', 'problemKVLandscape'),
  template('G3'),
];

// Hockey templates follow the first two general ones. With isFenk, the organisation's two fill
// those places, so G1 moves behind S2. With G1 alone, S1 simply comes last. Other and Old never
// appear.
it.each([
  { isFenk: false, list: listed, titles: ['G1', 'G2', 'S1', 'S2', 'G3'] },
  {
    isFenk: true,
    list: listed,
    titles: ['FENK Primary 2016', 'FENK Primary', 'S1', 'S2', 'G1', 'G2', 'G3'],
  },
  { isFenk: false, list: [listed[1], listed[0]], titles: ['G1', 'S1'] },
])('offers the templates in this order: $titles', ({ isFenk, list, titles }) => {
  expect(offeredTemplates(list, 'Hockey', isFenk).map(({ title }) => title)).toEqual(titles);
});
