import { inject, Service } from '@angular/core';
import {
  DateTime,
  type DateTimeFormatOptions,
  type DateTimeJSOptions,
  type DateTimeOptions,
} from 'luxon';
import { DateUtilsService } from './date-utils.service';
import { NOW_BRACKET, relativeTime, threadDate } from './written-dates';

/** Dates in the device's zone; times are epoch ms unless said otherwise. */
@Service()
export class DateTimeService {
  private readonly serverDates = inject(DateUtilsService);
  readonly NOW_BRACKET = NOW_BRACKET;
  private readonly started = DateTime.local();
  private readonly zone = this.started.zone;

  getLocal(): DateTime {
    return DateTime.local();
  }

  make(ms: number | string, options: DateTimeJSOptions = {}): DateTime {
    return DateTime.fromMillis(Number(ms), { ...options, zone: this.zone });
  }

  fromMillis(ms: number | string): DateTime {
    return this.make(ms);
  }

  fromISO(text: string, options: DateTimeOptions = {}): DateTime {
    return DateTime.fromISO(text, { ...options, zone: this.zone });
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

  /** With `days`, whether the date lies longer ago than that; see the "threadDate" pipe modes. */
  threadDate(text: string, days?: number): string | boolean {
    return threadDate(this.serverDates.convertStringDate(text), days);
  }

  dobToBirthday(text: string): string {
    const [day, month, year] = text.split('/').map(Number);
    if (!day || !month || !year) return text;
    const date = DateTime.fromObject({ day, month, year }, { zone: this.zone });
    return date.isValid ? date.toFormat('LLLL, d') : text;
  }

  toLocaleString(ms: number, format: DateTimeFormatOptions): string {
    return this.make(ms).toLocaleString(format);
  }

  toFormat(ms: number | undefined, pattern: string): string {
    return ms && ms >= 1 ? this.make(ms).toFormat(pattern) : '';
  }

  getWeekDayShort(ms: number | undefined, options: DateTimeJSOptions = {}): string {
    return ms && ms >= 1 ? (this.make(ms, options).weekdayShort ?? '') : '';
  }

  getMonthShort(ms: number | undefined, options: DateTimeJSOptions = {}): string {
    return ms && ms >= 1 ? (this.make(ms, options).monthShort ?? '') : '';
  }

  /** Days from a time to the start of the app, with their fraction. */
  diffDays(ms: number): number {
    return this.started.diff(this.make(ms), 'days').days;
  }

  toISO(ms: number): string {
    return this.make(ms).toISO() ?? '';
  }
}
