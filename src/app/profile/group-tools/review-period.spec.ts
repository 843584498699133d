import { expect, it } from 'vitest';
import { reviewPeriod } from './review-period';

it.each([
  [new Date(2024, 2, 5), '5/3/2023', '5/3/2024'],
  [new Date(2024, 1, 29), '1/3/2023', '29/2/2024'],
])('on %s, reviews the past year', (today, startDate, endDate) => {
  expect(reviewPeriod(today)).toEqual({ startDate, endDate });
});
