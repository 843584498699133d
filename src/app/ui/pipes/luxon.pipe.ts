import { inject, Pipe, type PipeTransform } from '@angular/core';
import type { DateTimeFormatOptions, DateTimeJSOptions } from 'luxon';
import { DateTimeService } from '../../core/date-time.service';

type Mode =
  | 'toRelative'
  | 'threadDate'
  | 'toRelativeFromDate'
  | 'toLocaleString'
  | 'toFormat'
  | 'weekDayShort'
  | 'monthShort'
  | 'birthday'
  | 'toISO';

type Value = number | string | null | undefined;

/** Dates in the device's zone: epoch ms, or the server's date text in the "...Date" modes. */
@Pipe({ name: 'luxon' })
export class LuxonPipe implements PipeTransform {
  private readonly dates = inject(DateTimeService);

  transform(value: Value, mode: 'threadDateOver30Days'): boolean;
  transform(value: Value, mode: 'diffDays'): number;
  transform(value: Value, mode?: Mode, option?: unknown): string;
  transform(value: Value, mode?: string, option?: unknown): string | boolean | number {
    if (mode === 'threadDateOver30Days') {
      return !!value && this.dates.threadDate(String(value), 30) === true;
    }
    if (value == null || value === '') return '';
    const ms = Number(value);
    switch (mode) {
      case 'toRelative':
        return this.dates.toRelative(ms, option as DateTimeJSOptions);
      case 'threadDate':
        return this.dates.threadDate(String(value));
      case 'toRelativeFromDate':
        return this.dates.toRelativeFromDate(value);
      case 'toFormat':
        return this.dates.toFormat(ms, String(option));
      case 'weekDayShort':
        return this.dates.getWeekDayShort(ms, option as DateTimeJSOptions);
      case 'monthShort':
        return this.dates.getMonthShort(ms, option as DateTimeJSOptions);
      case 'birthday':
        return this.dates.dobToBirthday(String(value));
      case 'diffDays':
        return this.dates.diffDays(ms);
      case 'toISO':
        return this.dates.toISO(ms);
      default:
        return this.dates.toLocaleString(ms, option as DateTimeFormatOptions);
    }
  }
}
