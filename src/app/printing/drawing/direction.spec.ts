/*
 * Runs markup through the line layout and then `placeByDirection`, and compares the parts both in
 * reading order and as seen from the left.
 */
import { expect, it } from 'vitest';
import { paragraphsOf } from '../layout/markup';
import { linesOf, type Run } from '../layout/text';
import { placeByDirection, RIGHT_TO_LEFT } from './direction';

/**
 * Every character is 1 wide, so a part's `x` is the number of characters to its left.
 */
const widthOf = ({ text }: Run) => text.length;
const measure = { width: (text: string) => text.length, height: () => 1 };

it.each([
  { markup: 'One <b>two</b> three', reading: 'One |two |three', fromLeft: 'One |two |three' },
  { markup: 'אב <b>גד</b> הו', reading: 'אב| |גד| |הו', fromLeft: 'הו| |גד| |אב' },
  // Numbers and foreign words keep their own direction.
  { markup: '12 אב ו-3 גד', reading: '12| אב ו-|3| גד', fromLeft: ' גד|3| אב ו-|12' },
  { markup: 'אב גד U12 הו', reading: 'אב גד| |U12| הו', fromLeft: ' הו|U12| |אב גד' },
  {
    markup: 'Call <u>אב</u> 2 גד now',
    reading: 'Call |אב| |2| גד| now',
    fromLeft: 'Call | גד|2| |אב| now',
  },
  // Brackets without a letter are marked, so that they turn round.
  {
    markup: '<b>אב</b> (<s>גד</s>)',
    reading: 'אב| |\u200f(|גד|\u200f)',
    fromLeft: '\u200f)|גד|\u200f(| |אב',
  },
])('places the parts of "$markup"', ({ markup, reading, fromLeft }) => {
  // At a width of 99 no sample wraps, so the first line holds all of it.
  const [{ runs }] = linesOf(paragraphsOf(markup), { size: 1, widthAt: () => 99 }, measure);
  const parts = placeByDirection(runs, () => RIGHT_TO_LEFT.test(runs[0].text), widthOf);
  const join = (some: readonly Run[]) => some.map(({ text }) => text).join('|');
  expect(join(parts)).toBe(reading);
  // The parts come in reading order; only `x` tells where each one stands.
  const sorted = [...parts].sort((one, other) => one.x - other.x);
  expect(join(sorted)).toBe(fromLeft);
});
