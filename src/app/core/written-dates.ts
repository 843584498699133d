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

const part = (date: Date, options: Intl.DateTimeFormatOptions): string =>
  new Intl.DateTimeFormat('en', options).format(date);
const digits = (value: number, length: number): string => String(value).padStart(length, '0');

/** How to write each group of letters in a pattern. */
const SIGNS: Record<string, (date: Date) => string> = {
  yyyy: (date) => digits(date.getFullYear(), 4),
  yy: (date) => digits(date.getFullYear() % 100, 2),
  MMMM: (date) => part(date, { month: 'long' }),
  MMM: (date) => part(date, { month: 'short' }),
  MM: (date) => digits(date.getMonth() + 1, 2),
  M: (date) => String(date.getMonth() + 1),
  dd: (date) => digits(date.getDate(), 2),
  d: (date) => String(date.getDate()),
  EEEE: (date) => part(date, { weekday: 'long' }),
  EEE: (date) => part(date, { weekday: 'short' }),
  HH: (date) => digits(date.getHours(), 2),
  H: (date) => String(date.getHours()),
  hh: (date) => digits(date.getHours() % 12 || 12, 2),
  h: (date) => String(date.getHours() % 12 || 12),
  mm: (date) => digits(date.getMinutes(), 2),
  m: (date) => String(date.getMinutes()),
  ss: (date) => digits(date.getSeconds(), 2),
  SSS: (date) => digits(date.getMilliseconds(), 3),
  a: (date) => (date.getHours() < 12 ? 'AM' : 'PM'),
  ZZ: (date) => {
    const ahead = -date.getTimezoneOffset();
    const [hours, minutes] = [Math.floor(Math.abs(ahead) / 60), Math.abs(ahead) % 60];
    return `${ahead < 0 ? '-' : '+'}${digits(hours, 2)}:${digits(minutes, 2)}`;
  },
};

/**
 * Writes a date by a pattern such as "dd/MM/yyyy". Text stands in single quotes, and two of them
 * mean one quote. L and c mean the same as M and E.
 */
export function writtenDate(ms: number, pattern: string): string {
  const date = new Date(ms);
  return pattern.replace(/''|'([^']*)'|([a-zA-Z])\2*/g, (sign, text: string | undefined) => {
    if (sign === "''") return "'";
    if (text !== undefined) return text;
    const write = SIGNS[sign.replaceAll('L', 'M').replaceAll('c', 'E')];
    return write ? write(date) : sign;
  });
}
