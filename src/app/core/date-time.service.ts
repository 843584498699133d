import { inject, Service } from '@angular/core';
import { DateUtilsService } from './date-utils.service';
import {
  birthday,
  daysBetween,
  NOW_BRACKET,
  relativeTime,
  threadDate,
  writtenDate,
} from './written-dates';

/** Dates in the device's time zone. Times are epoch ms unless stated otherwise. */
@Service()
export class DateTimeService {
  private readonly serverDates = inject(DateUtilsService);
  readonly NOW_BRACKET = NOW_BRACKET;
  private readonly started = Date.now();

  getLocal(): Date {
    return new Date();
  }

  make(ms: number | string): Date {
    return new Date(Number(ms));
  }

  fromMillis(ms: number | string): Date {
    return this.make(ms);
  }

  /** A date without a time means midnight on this device, not midnight UTC. */
  fromISO(text: string): Date {
    return new Date(text.includes('T') ? text : `${text}T00:00`);
  }

  timeFromSeconds(seconds: number): number {
    return Date.now() + seconds * 1000;
  }

  toRelative(ms: number): string {
    return relativeTime(ms);
  }

  toRelativeFromDate(value: unknown): string {
    return this.toRelative(this.serverDates.convertStringDate(value));
  }

  /**
   * Returns how long ago a server's date was, or the date itself after a year. With `days`, returns
   * for younger dates whether they are older than that many days.
   */
  threadDate(date: string | number, days?: number): string | boolean {
    return threadDate(this.serverDates.convertStringDate(date), days);
  }

  dobToBirthday(text: string): string {
    return birthday(text);
  }

  toLocaleString(ms: number, format?: Intl.DateTimeFormatOptions): string {
    return Number.isNaN(ms) ? '' : new Intl.DateTimeFormat(undefined, format).format(ms);
  }

  toFormat(ms: number | undefined, pattern: string): string {
    return ms && ms >= 1 ? writtenDate(ms, pattern) : '';
  }

  getWeekDayShort(ms: number | undefined): string {
    return this.toFormat(ms, 'EEE');
  }

  getMonthShort(ms: number | undefined): string {
    return this.toFormat(ms, 'MMM');
  }

  /** Days from a time to the start of the app, with their fraction. */
  diffDays(ms: number): number {
    return daysBetween(ms, this.started);
  }

  toISO(ms: number): string {
    return Number.isNaN(ms) ? '' : writtenDate(ms, "yyyy-MM-dd'T'HH:mm:ss.SSSZZZZZ");
  }
}
