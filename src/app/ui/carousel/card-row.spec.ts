/*
 * Checks where a card row can stop and which stop is nearest.
 */
import { expect, it } from 'vitest';
import { nearestStop, stopsOf } from './card-row';

// With room 150, the starts 200 and 300 are both cut to 150 and merge into one stop.
it.each([
  { what: 'all cards fit', starts: [0, 100, 200], room: 0, stops: [0] },
  {
    what: 'the last cards share a place',
    starts: [0, 100, 200, 300],
    room: 150,
    stops: [0, 100, 150],
  },
  { what: 'every card can stand in front', starts: [0, 100], room: 100, stops: [0, 100] },
])('finds where a row can stop when $what', ({ starts, room, stops }) => {
  expect(stopsOf(starts, room)).toEqual(stops);
});

// 70 is 30 from stop 100 but 70 from stop 0, hence index 1; 400 lies past the last stop and gets
// its index.
it.each([
  [0, 0],
  [49, 0],
  [70, 1],
  [400, 2],
])('finds for the scroll position %i the nearest stop, %i', (position, stop) => {
  expect(nearestStop([0, 100, 150], position)).toBe(stop);
});
