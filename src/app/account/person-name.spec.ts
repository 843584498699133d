import { expect, it } from 'vitest';
import { capitalizeName } from './person-name';

it.each([
  ['li wen', 'Li Wen'],
  ["ana o'neil-rix", "Ana O'Neil-Rix"],
  ['zoë mcBride', 'Zoë McBride'],
  ['7b ben_two', '7b Ben_two'],
])('capitalizes "%s" as "%s"', (typed, name) => {
  expect(capitalizeName(typed)).toBe(name);
});
