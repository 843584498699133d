import { DateTime } from 'luxon';

/** Year and week of a registration, as the analytics count them: weeks begin on Sunday, from 0. */
export function registrationWeek(madeDate: string): string | undefined {
  const made = DateTime.fromISO(madeDate);
  if (!made.isValid) return undefined;
  const weekday = made.weekday % 7;
  const week = Math.ceil((weekday + made.ordinal) / 7) - 1;
  return `${madeDate.split('-')[0]}-${week}`;
}
