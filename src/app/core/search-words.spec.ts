import { expect, it } from 'vitest';
import { fitsTyping, hasWords } from './search-words';

it.each([
  ['First Evening of the Season', 'evenings, season first', 'even later'],
  ['Monday: U12 girls, week 20', 'monday u12, week 20, u 12', 'week 2, u1, day'],
  ['Warm-ups', 'warm up, warmup, warm ups, WARMUPS', 'arm, warm upper'],
  ['Warmup for goalkeepers', 'warm up, warming up, goal keeper, keeper', 'keen'],
  ['U-12, week 03: 3 v 3', 'u12, under 12s, 3v3, 3 vs 3, week 3, week03', 'u1, 3v2, week 30'],
  ['Two against one for under-10s', '2v1, 2 on 1, u10, under 10', '1v2, u12'],
  ['Lay-up after goalkeeping', 'layups, lay ups, goalkeeper', 'play, upper'],
  ['Keep the lads moving', 'keeping', 'keeper, ladder'],
  ['Striking from the centre circle', 'strikers, center', 'central'],
  ['Hit and run', 'hitting, running', 'hitch'],
  ['Defending', 'defence, defense', 'define'],
  ['Winter plans: potato race, tip-off', 'tipoff', 'winners, potter, plan r'],
  ['Penalty corners', 'penalties, penalty corner’s', 'corner pass'],
  ['Dribbling in the square', 'dribble, dribbles, squares', 'dry'],
  ["Children's games", "childrens game, children's, children’s game", 'childless'],
  ['U\u0308bung am Dienstag', 'übung, ubung', 'bung'],
  ['हिंदी', 'हिंदी', 'हद'],
  ['第3週の練習', '練習, 第3週', '試合'],
  ['⚽ Tuesday', '⚽, tuesday ⚽', '🏑'],
])('finds "%s" by %s, but not by %s', (text, finding, missing) => {
  const found = (terms: string) =>
    terms.split(', ').map((term) => `${term} ${hasWords(text, term)}`);
  expect(found(finding)).toEqual(finding.split(', ').map((term) => `${term} true`));
  expect(found(missing)).toEqual(missing.split(', ').map((term) => `${term} false`));
});

it('finds a text at each letter that the user types', () => {
  const term = 'receiving passes u12';
  for (let length = 1; length <= term.length; length++)
    expect([
      term.slice(0, length),
      fitsTyping('Passing and receiving, U12', term.slice(0, length)),
    ]).toEqual([term.slice(0, length), true]);
});
