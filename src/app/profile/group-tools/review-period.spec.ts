/*
 * Checks the start and end dates of `reviewPeriod` for leap days and time zones.
 */
import { expect, it } from 'vitest';
import { reviewPeriod } from './review-period';

// 29 February 2023 does not exist and rolls over to 1 March; 23:30 UTC is already the next day in
// Paris.
it.each([
  [new Date(2024, 2, 5), '', '5/3/2023', '5/3/2024'],
  [new Date(2024, 1, 29), '', '1/3/2023', '29/2/2024'],
  [new Date('2024-03-05T23:30:00Z'), 'Europe/London', '5/3/2023', '5/3/2024'],
  [new Date('2024-03-05T23:30:00Z'), 'Europe/Paris', '6/3/2023', '6/3/2024'],
])('at %s, reviews the past year of a server in the zone "%s"', (now, zone, startDate, endDate) => {
  expect(reviewPeriod(now, zone)).toEqual({ startDate, endDate });
});
