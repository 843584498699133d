import { formatDate } from '@angular/common';

/** Times this close to the present are shown as "now"; ms. */
export const NOW_BRACKET = 4000;

const DAY = 86_400_000;

/**
 * Returns how long ago a time was, in its largest unit: "3 days ago". Future times are "now", too.
 * The browser has the same words, but their first use delays the start on a phone by 80 ms.
 */
export function relativeTime(ms: number, now = Date.now()): string {
  if (Number.isNaN(ms)) return '';
  if (ms >= now - NOW_BRACKET) return 'now';
  const months = monthsBetween(ms, now);
  const spans: [number, string][] = [
    [months / 12, 'year'],
    [months, 'month'],
    [(now - ms) / DAY, 'day'],
    [(now - ms) / 3_600_000, 'hour'],
    [(now - ms) / 60_000, 'minute'],
  ];
  const [span, unit] = spans.find(([span]) => span >= 1) ?? [(now - ms) / 1000, 'second'];
  const count = Math.trunc(span);
  return `${count} ${unit}${count === 1 ? '' : 's'} ago`;
}

/** Whole months from one time to a later one. */
export function monthsBetween(from: number, to: number): number {
  const [early, late] = [new Date(from), new Date(to)];
  const months =
    (late.getFullYear() - early.getFullYear()) * 12 + late.getMonth() - early.getMonth();
  return addMonths(early, months) > late ? months - 1 : months;
}

/** Returns the last midnight before a time, by the device's clock. */
export const startOfDay = (ms: number): number => new Date(ms).setHours(0, 0, 0, 0);

/**
 * Returns the days between two times, with their fraction. It counts calendar days, which may have
 * 23 or 25 hours.
 */
export function daysBetween(from: number, to: number): number {
  const shift = new Date(from).getTimezoneOffset() - new Date(to).getTimezoneOffset();
  return (to - from + shift * 60_000) / DAY;
}

/** If the new month is too short for the day, returns its last day. */
function addMonths(date: Date, months: number): Date {
  const added = new Date(date);
  added.setMonth(date.getMonth() + months);
  if (added.getDate() !== date.getDate()) added.setDate(0);
  return added;
}

/**
 * Returns a forum's date as the time since then, or as the date itself after a year. With `days`,
 * returns for younger dates whether they are older than that many days.
 */
export function threadDate(ms: number, days?: number): string | boolean {
  const now = Date.now();
  if (monthsBetween(ms, now) >= 12) return writtenDate(ms, "MMM d ''yy 'at' h:mm");
  if (days && ms < now - NOW_BRACKET) return ms < now - days * DAY;
  return relativeTime(ms, now);
}

/** Returns the day and month of a date such as "05/03/2010", and any other text unchanged. */
export function birthday(text: string): string {
  const [day, month, year] = text.split('/').map(Number);
  const date = new Date(year, month - 1, day);
  const isDay = date.getDate() === day && date.getMonth() === month - 1;
  return isDay ? writtenDate(date.getTime(), 'MMMM, d') : text;
}

/** Writes a date by a pattern such as "dd/MM/yyyy", in the device's time zone. */
export const writtenDate = (ms: number, pattern: string): string => formatDate(ms, pattern, 'en');
